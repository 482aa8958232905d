// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "f3d8b90ea0f8dc4d288f014c0b114f74bbd0855fee3f144c2d76bfed9dd994a1";

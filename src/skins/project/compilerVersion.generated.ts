// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "32cd836483c6d7d22b291dddd653483db08e90c40a29c8bd361002e0bedb56be";

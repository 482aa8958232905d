// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "d06a08e7f58ef67f74c6e49136887dc5cf46ca9ef983f13da3d8bf905f0d19f2";

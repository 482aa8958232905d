// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "5d2c7408becc6c1364c4352e3ee87a31df4faa039f4b0543e5b711b2e04a1dd8";

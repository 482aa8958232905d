// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "1a940ae62b6728393d3eca20baa078007c0120618bd405d3ea2cb879079b0d90";

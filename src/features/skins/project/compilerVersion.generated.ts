// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "69493a08f2bf12c95c340f55a3361dd4b0ce81797b25fd5ff15ee45616e0c081";

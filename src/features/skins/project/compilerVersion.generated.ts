// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "e28a29fd3db8a08e393b078487af453d541bc3e093a61093798a4ff950d563be";

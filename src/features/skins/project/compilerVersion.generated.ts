// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "de2e493c026d2ffb7063df7dec7a159cea94e178d10d17aeec019abeab3fad4a";

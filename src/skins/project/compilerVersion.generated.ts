// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "dffa896a24b7cb4ddee41bd05d73699d504e61bf4441397f082f2df41ece266c";

// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "4bbd3b64dee390dccea43a36ae0d9bd5846693637a4108e39d1373711b36c6e0";

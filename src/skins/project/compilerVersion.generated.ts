// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "06c824e82df35d1ddf8782b772dfd4e5e0d38ebd4d92265dd54d9fd537c1e884";

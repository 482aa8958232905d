// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "64a66bf69b367e4184baed093cfa4f6660d6485628981fab549a2b05784abe7c";

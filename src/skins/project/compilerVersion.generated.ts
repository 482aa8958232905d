// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "cdc5613e2931ade6104077f82504acd775621f3c666c820198a590cb7517e8b6";

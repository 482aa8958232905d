// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "586e4bfc767981b7d2938933ac00db0353f7576ebc160390b7d20b610b868940";

// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "22b5ad792cf2b7bef15f53c5d0c9e4b9f71e7a7928295eb23fb7f13183b44459";

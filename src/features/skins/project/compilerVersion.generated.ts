// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "f1291884688db5bc12aee3356064d9da5ae457d10d76b467c70754c7ddc1ef42";

// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "20150082d7f6a7dd0cbb4ef7d3fdb68b3b8ca0f5f43c588d981211415bc43e5e";

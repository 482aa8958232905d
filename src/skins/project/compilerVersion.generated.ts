// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "6f4dc878f9084787293487f8de593bf7b5e4bbd48acc3e5707d7ab0c0a7bc034";

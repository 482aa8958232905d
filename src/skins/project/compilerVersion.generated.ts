// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "a0208d3ee4b83d7c14b989dd4932a7f5b3165dcd7e3dbdc88fd87157bb47d20f";

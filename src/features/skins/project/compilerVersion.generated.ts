// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "2774434d2605aa45e7c4c90377032f91438f2ea39b864eb4ad7a62b5161353ce";

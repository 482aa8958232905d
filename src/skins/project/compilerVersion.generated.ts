// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "a8bfa7073b8d011899e5d2504707422dfd74aa17efc98b9d0cceebcd9dbe4d6a";

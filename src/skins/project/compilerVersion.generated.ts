// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "bce1cce7dc678bba7b93478fd4c2a5e21dcecdc08c394f2e9deab27205b7a916";

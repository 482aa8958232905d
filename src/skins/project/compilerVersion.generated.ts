// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "995d88d1b810f058f355a6be728f4d12f011020c306fade0d066e338174ad9ee";

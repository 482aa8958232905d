// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "079169241153ac7e03280a44ab85c8e98ba051612680bd98e484d0a0c841ca32";

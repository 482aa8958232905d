// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "94d8afaee78cf7be7db4f780a83683c31428d5df2aba584e8a40620c9d18bf31";

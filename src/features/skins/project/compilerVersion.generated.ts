// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "9e91f98013519758d6ec19475ded6524165fcc8a60e3608a195965443be1fcb1";

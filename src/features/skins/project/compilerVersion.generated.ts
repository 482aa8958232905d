// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "4a2c7fc55d3b8b541f943411f96788817bbea0f83163742532038d2a5ef2cbd1";

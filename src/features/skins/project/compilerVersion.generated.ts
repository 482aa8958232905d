// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "1325fd5701cec046f8e212c6e1d497b4d3501b8d665905fe895da64934009cf1";

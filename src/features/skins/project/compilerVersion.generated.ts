// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "e560ea490dfff0028d53e3455994b975ea6e95bb505bd4a2329b28872775300e";

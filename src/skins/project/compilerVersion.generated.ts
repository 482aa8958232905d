// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "3f3cbad53f01096e9f4496598eab197ec0b45f9b151eb9a49bb7a17521c243c6";

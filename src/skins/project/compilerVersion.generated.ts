// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "4a3d46669f454bc3f3d0d5a82eda25b26108bc1ab21c97d76f67490c629aa75b";

// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "a871b0782eba1b3020a872a102355886453c07fca0b45cc29ad205efc3a49f08";

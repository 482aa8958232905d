// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "33d4115469bd5854a77556a4e12101f153273908386872c44b3dd1ee0247ba66";

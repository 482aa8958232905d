export { clientCompiler } from "./clientCompiler";
export { forDesigner, type UICompileResult } from "./types";

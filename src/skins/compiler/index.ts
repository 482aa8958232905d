export { clientCompiler } from "./clientCompiler";
export type { UICompileResult } from "./types";

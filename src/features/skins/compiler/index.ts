export { clientCompiler } from "./clientCompiler";
export type { ModuleTypes, ProjectExports, SourceLocation, UICompileInput, UICompileResult } from "./types";

export { clientCompiler } from "./clientCompiler";
export { createCompilerInstance } from "./createCompilerInstance";
export type { ModuleTypes, ProjectExports, SourceLocation, UICompileInput, UICompileResult } from "./types";

export { clientCompiler, type UICompileInput, type UICompileResult } from "../compiler";

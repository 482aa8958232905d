import type ts from "typescript";
import { compilerOptions } from "./programCache";
import type { TypeScript } from "./types";

export type Transpiled = { script: string; sourceMap: string };

/** One file as a CommonJS module. */
export function transpile(ts: TypeScript, path: string, text: string): Transpiled {
  const options: ts.CompilerOptions = { ...compilerOptions(ts), noEmit: false, sourceMap: true, inlineSources: true };
  const { outputText, sourceMapText = "{}" } = ts.transpileModule(text, { compilerOptions: options, fileName: path });
  // The map travels beside the script; a comment that names a file would send developer tools looking for it.
  return { script: outputText.replace(/\n?\/\/# sourceMappingURL=.*\s*$/, ""), sourceMap: sourceMapText };
}

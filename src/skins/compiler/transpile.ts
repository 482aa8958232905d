import type ts from "typescript";
import { closuresInLoops } from "./closuresInLoops";
import { guardMembers } from "./guardMembers";
import { compilerOptions } from "./programCache";
import type { TypeScript } from "./types";

export type Transpiled = { script: string; sourceMap: string };

/** Turns one file into a CommonJS module that the phone's engine can read, and runs as its author meant it. */
export function transpile(ts: TypeScript, path: string, text: string): Transpiled {
  const hasAsyncGenerator = /\basync\s*(function\s*)?\*/.test(text);
  const options: ts.CompilerOptions = {
    ...compilerOptions(ts),
    noEmit: false,
    sourceMap: true,
    inlineSources: true,
    // With comments, TypeScript can't write "return a?.#b" correctly.
    removeComments: true,
    // The engine has no asynchronous generators; everything else of the language's version it has.
    ...(hasAsyncGenerator && { target: ts.ScriptTarget.ES2017 }),
  };
  const { outputText, sourceMapText = "{}" } = ts.transpileModule(text, {
    compilerOptions: options,
    fileName: path,
    transformers: { before: [guardMembers(ts), closuresInLoops(ts)] },
  });
  // The map travels beside the script; a comment that names a file would send developer tools looking for it.
  return { script: outputText.replace(/\n?\/\/# sourceMappingURL=.*\s*$/, ""), sourceMap: sourceMapText };
}

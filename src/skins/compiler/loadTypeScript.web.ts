/* eslint-disable @typescript-eslint/no-require-imports -- Files that are fetched or evaluated on first use. */
import { Asset } from "expo-asset";
import type { CompilerLibrary } from "./loadTypeScript";
import type { TypeScript, VirtualFiles } from "./types";

/**
 * Holds the promise and not its result, so calls that come while the library is loading share one
 * fetch.
 */
let library: Promise<CompilerLibrary> | undefined;

async function fetchLibrary(): Promise<CompilerLibrary> {
  const { uri } = Asset.fromModule(require("./typescript.generated.script") as number);
  const answer = await fetch(uri);
  if (!answer.ok) throw new Error(`The compiler's library can't be fetched: ${answer.status}`);
  const module = { exports: {} };
  // Runs the script as a CommonJS module. It may replace `module.exports`, so the result is read
  // from `module` afterwards.
  new Function("module", "exports", await answer.text())(module, module.exports);
  const typeLibrary = require("./typeLibrary.generated.json") as VirtualFiles;
  return { ts: module.exports as TypeScript, typeLibrary };
}

export function loadTypeScript(): Promise<CompilerLibrary> {
  library ??= fetchLibrary().catch((error: unknown) => {
    // Forgets the failure, so that the next call fetches again. Calls that already wait get the
    // error.
    library = undefined;
    throw error;
  });
  return library;
}

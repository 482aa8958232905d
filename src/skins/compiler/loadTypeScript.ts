/* eslint-disable @typescript-eslint/no-require-imports -- Evaluated on first use, which most sessions never come to. */
import type { TypeScript, VirtualFiles } from "./types";

export type CompilerLibrary = { ts: TypeScript; typeLibrary: VirtualFiles };

/** Evaluates the compiler's library, and the declarations that skins are checked with. */
export function loadTypeScript(): CompilerLibrary {
  // A phone has `process.nextTick`. Without this, TypeScript would take the phone for Node and ask it for Node's file
  // system.
  const runtime = process as { browser?: boolean };
  const { browser } = runtime;
  runtime.browser = true;
  try {
    return {
      ts: require("typescript") as TypeScript,
      // Made by scripts/build-type-library.ts when Metro or Jest starts.
      typeLibrary: require("./typeLibrary.generated.json") as VirtualFiles,
    };
  } finally {
    runtime.browser = browser;
  }
}

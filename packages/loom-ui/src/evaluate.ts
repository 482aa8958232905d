import * as React from "react";
import * as jsxRuntime from "react/jsx-runtime";
import * as nodes from "./nodes";

/** Runs a loader script and gives the exports of its entry file. Nothing but the named modules can be loaded. */
export function evaluate(
  script: string,
  modules: Record<string, unknown>,
  assets: Record<string, unknown>,
): Record<string, unknown> {
  const provided = new Map<string, unknown>([
    ["react", React],
    ["react/jsx-runtime", jsxRuntime],
    ["@ostrel/loom-ui/nodes", nodes],
    ...Object.entries(modules),
  ]);
  const require = (name: string) => {
    if (!provided.has(name)) throw new Error(`UI_IMPORT: ${name}`);
    return provided.get(name);
  };
  const exports = {};
  new Function("require", "exports", "__uiAssets", script)(require, exports, assets);
  return exports;
}

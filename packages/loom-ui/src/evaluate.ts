/** Runs a loader script and gives the exports of its entry file. Nothing but the given modules can be loaded. */
export function evaluate(
  script: string,
  modules: ReadonlyMap<string, unknown>,
  assets: Record<string, unknown>,
): Record<string, unknown> {
  const require = (name: string) => {
    if (!modules.has(name)) throw new Error(`UI_IMPORT: ${name}`);
    return modules.get(name);
  };
  const exports = {};
  new Function("require", "exports", "__uiAssets", script)(require, exports, assets);
  return exports;
}

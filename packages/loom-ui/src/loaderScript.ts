type LoaderInput = {
  /** The transpiled CommonJS text of each file, or its JSON text, by project path and in the project's order. */
  files: Record<string, string>;
  entry: string;
  /** Whether the project requires images. */
  withAssets: boolean;
  /** Whether the compiler has written guards into the files, which call them `__skin`. */
  isGuarded?: boolean;
};

/**
 * One script that holds a whole project. It runs with `require`, `exports` and, for a project with images, `__uiAssets`
 * in its scope, and leaves the exports of the entry file on `exports`.
 */
export function createLoaderScript({ files, entry, withAssets, isGuarded }: LoaderInput): string {
  const factories = Object.entries(files).map(([path, text]) => {
    const body = path.endsWith(".json") ? ` module.exports = ${JSON.stringify(JSON.parse(text))}; ` : `\n${text}\n`;
    return `${JSON.stringify(path)}: function (require, module, exports) {${body}}`;
  });
  const assetLookup = `
    if (Object.prototype.hasOwnProperty.call(__uiAssets, path)) return __uiAssets[path];`;
  const guards = isGuarded ? `const __skin = require("@ostrel/loom-ui/guards");\n` : "";
  return `"use strict";
${guards}const factories = {
${factories.join(",\n")}
};
const cache = Object.create(null);
function load(id) {
  if (cache[id]) return cache[id].exports;
  const module = (cache[id] = { exports: {} });
  (0, factories[id])(function (name) {
    if (name[0] !== ".") return require(name);
    const kept = [];
    for (const part of (id.slice(0, id.lastIndexOf("/") + 1) + name).split("/")) {
      if (part === "..") kept.pop();
      else if (part && part !== ".") kept.push(part);
    }
    const path = kept.join("/");${withAssets ? assetLookup : ""}
    for (const ending of ["", ".ts", ".tsx", ".json", "/index.ts", "/index.tsx"]) {
      if (Object.prototype.hasOwnProperty.call(factories, path + ending)) return load(path + ending);
    }
    throw new Error("UI_IMPORT: " + name);
  }, module, module.exports);
  return module.exports;
}
Object.assign(exports, load(${JSON.stringify(entry)}));
`;
}

import type { UIDiagnostic } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "./paths";
import { finding } from "./report";
import type { TypeScript, VirtualFiles } from "./types";

/** All engines mention the call stack in this error. */
export const isStackOverflow = (error: unknown): boolean =>
  error instanceof RangeError && /call stack/i.test(error.message);

type Place = { node: ts.Node; depth: number };

/** Doesn't call itself, because the project has just filled the call stack. */
function deepestPlace(ts: TypeScript, file: ts.SourceFile): Place {
  let deepest: Place = { node: file, depth: 0 };
  const waiting = [deepest];
  for (let place = waiting.pop(); place; place = waiting.pop()) {
    if (place.depth > deepest.depth) deepest = place;
    const depth = place.depth + 1;
    ts.forEachChild(place.node, (node) => void waiting.push({ node, depth }));
  }
  return deepest;
}

/** Says which part of a project is nested too deeply for the compiler to follow. */
export function deepNesting(ts: TypeScript, files: VirtualFiles): UIDiagnostic {
  const code = "UI_PROJECT";
  const message = "代码嵌套过深，无法检查；请拆分为较小的组件、函数或表达式。";
  let deepest: Place | undefined;
  for (const [path, text] of Object.entries(files)) {
    if (!/\.tsx?$/.test(path)) continue;
    try {
      const file = ts.createSourceFile(PROJECT_FOLDER + path, text, ts.ScriptTarget.ES2022, true);
      const place = deepestPlace(ts, file);
      if (!deepest || place.depth > deepest.depth) deepest = place;
    } catch (error) {
      if (!isStackOverflow(error)) throw error;
      return { code, message, file: path };
    }
  }
  return deepest ? finding(deepest.node, code, message) : { code, message };
}

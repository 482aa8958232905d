import type ts from "typescript";
import { finding } from "../report";
import { reachableFrom } from "./reachable";
import type { RuleInput } from "./rule";
import { syntaxOf } from "./syntax";

/**
 * Refuses hooks in `theme` and `layout`. The host calls these functions inside its own components, and React would
 * count the hooks as the components' own.
 */
export function hostCalls(
  { ts, program, diagnostics }: RuleInput,
  { entry, exports }: { entry: ts.SourceFile; exports: Record<string, string> },
): void {
  const syntax = syntaxOf(ts, program);
  for (const symbol of syntax.exportsOf(entry)) {
    const declaration = syntax.target(symbol)?.valueDeclaration;
    const isFunction = Object.hasOwn(exports, symbol.name) && /^[a-z]/.test(symbol.name);
    if (!declaration || !isFunction) continue;
    for (const node of reachableFrom(syntax, declaration)) {
      const callee = ts.isCallExpression(node) ? node.expression : undefined;
      const name = callee && ts.isPropertyAccessExpression(callee) ? callee.name : callee;
      if (!name || !ts.isIdentifier(name) || !/^use[A-Z]/.test(name.text)) continue;
      const message = `${symbol.name} 不是组件，不能使用 ${name.text} 等 Hook；明暗模式、尺寸和页面类型从它的参数读取：colorScheme、width、height、pageKind。`;
      diagnostics.push(finding(node, "UI_HOOK", message));
    }
  }
}

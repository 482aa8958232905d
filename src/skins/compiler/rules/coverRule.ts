/*
 * Reports a style object that is absolutely positioned, has the width and height of the page, and
 * lets touches land on it. The walk looks at every object literal, wherever it stands, and judges
 * each one alone, so `pointerEvents` must be in the same literal as the size.
 */
import type ts from "typescript";
import { finding } from "../report";
import type { RuleInput } from "./rule";
import { syntaxOf } from "./syntax";

/** Refuses a view that covers the whole page and takes every touch. */
export function coverRule({ ts, program, files, diagnostics }: RuleInput): void {
  const { declarationOf, nameOf } = syntaxOf(ts, program);

  /** True for `ui.width` and `ui.height`, the size of the page; false for the size of something on it. */
  const isPageSize = (value: ts.Expression | undefined): boolean => {
    const declaration = value && ts.isPropertyAccessExpression(value) ? declarationOf(value.name) : undefined;
    // From the member's declaration, the first parent is the type literal and the second the type
    // alias. Sizes declared elsewhere have another owner and don't match.
    const owner = declaration?.parent.parent;
    return owner !== undefined && ts.isTypeAliasDeclaration(owner) && owner.name.text === "PresentationEnvironment";
  };

  const visit = (node: ts.Node): void => {
    if (ts.isObjectLiteralExpression(node)) {
      const values = new Map<string | undefined, ts.Expression>();
      for (const property of node.properties) {
        if (ts.isPropertyAssignment(property)) values.set(nameOf(property.name), property.initializer);
      }
      const textOf = (name: string) => {
        const value = values.get(name);
        return value && ts.isStringLiteralLike(value) ? value.text : undefined;
      };
      const covers = textOf("position") === "absolute" && ["width", "height"].every((n) => isPageSize(values.get(n)));
      // A missing `pointerEvents`, or one that isn't a plain string, is read as an empty text and
      // reported, just as `auto` is.
      if (covers && !/^(none|box-none)$/.test(textOf("pointerEvents") ?? "")) {
        const message = '铺满整页的装饰会挡住所有触摸；请在同一个 style 中设置 pointerEvents: "none"。';
        diagnostics.push(finding(node, "UI_COVER", message));
      }
    }
    ts.forEachChild(node, visit);
  };
  files.forEach(visit);
}

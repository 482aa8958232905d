/*
 * Follows a style expression to the object literals it can lead to, and reports properties whose
 * value hides what they style. `check` walks arrays, conditionals, function bodies and spreads; at
 * an object it hands the properties to `checkProperty`, and at a call it goes through `checkCall`
 * into the called function, with the arguments bound to its parameters. `hides` then judges one
 * property's folded value. Nodes on the current path are remembered to stop cycles, and where the
 * walk can't go on, it ends without a report.
 */
import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import { isPropsMap, type Folded, type Folder, type Values } from "./foldValue";
import type { Syntax } from "./syntax";

type Check = {
  exportName: string;
  /** For exports that give several styles, each under a name of its own: all of them are checked. */
  isStyleExport?: boolean;
  /**
   * The walk can reach one property by several routes, such as two calls of the same style
   * function, and calls this each time.
   */
  reportOnce: (node: ts.Node, code: string, message: string) => void;
};

/** A style that can't be worked out within these limits is allowed. */
const DEEPEST = 60;
/**
 * Counts the nodes that `check` and `hides` visit together for one style. The path stops only
 * cycles, so without this limit branches that share nodes could multiply the work.
 */
const MOST_STEPS = 5_000;

/**
 * Reports styles that are certain to hide a required feature. Styles that depend on values of the running app are
 * allowed.
 */
export function createStyleVisibility(
  { ts, functionOf, declarationOf, nameOf }: Syntax,
  { foldValue, numericValue }: Folder,
) {
  // A value that doesn't fold to a number passes no test, so it counts as visible.
  const isNumber = (value: ts.Node, test: (value: number) => boolean): boolean => {
    const number = numericValue(value);
    return number !== undefined && test(number);
  };

  function isHidden(name: string, value: ts.Node): boolean {
    const text = ts.isStringLiteralLike(value) ? value.text : undefined;
    if (name === "display") return text === "none";
    if (name === "pointerEvents") return text === "none" || text === "box-only";
    // Only exactly 0 hides: a negative scale mirrors a view but leaves it visible.
    if (/^scale[XY]?$/.test(name)) return isNumber(value, (number) => number === 0);
    const isSize = /^(width|height|maxWidth|maxHeight)$/.test(name);
    // "0%" gives 0 and hides, "50%" gives 50 and doesn't; text that is no number gives NaN, which
    // fails the comparison.
    if (isSize && text?.endsWith("%")) return Number(text.slice(0, -1)) <= 0;
    return (isSize || /^(opacity|fontSize|lineHeight)$/.test(name)) && isNumber(value, (number) => number <= 0);
  }

  return function checkStyleVisibility(
    style: ts.Node | undefined,
    styleValues: Values,
    { exportName, isStyleExport, reportOnce }: Check,
  ): void {
    let steps = 0;

    // A conditional that is still there after folding hides as soon as one outcome does: `opacity:
    // a ? 1 : 0` is reported for its 0.
    const hides = (name: string, value: Folded, values: Values, path: ReadonlySet<ts.Node>): boolean => {
      if (!value || isPropsMap(value) || path.has(value) || ++steps > MOST_STEPS) return false;
      if (!ts.isConditionalExpression(value)) return isHidden(name, value);
      // Each branch gets its own copy, so a node that both outcomes share isn't mistaken for a
      // cycle.
      const seen = new Set(path).add(value);
      return [value.whenTrue, value.whenFalse].some((outcome) => hides(name, foldValue(outcome, values), values, seen));
    };

    /** Checks the style that a function of the project returns for these arguments. */
    const checkCall = (call: ts.CallExpression, values: Values, seen: ReadonlySet<ts.Node>): void => {
      const callee = functionOf(call.expression);
      if (!callee?.getSourceFile().fileName.startsWith(PROJECT_FOLDER)) return;
      const inner = new Map(values);
      // Arguments are folded with the caller's values. For `(o = 1) => ({ opacity: o })`, a call
      // with 0 binds `o` to 0, and a call without arguments binds it to 1. An argument that can't
      // be folded must remove the parameter, or a binding from an outer call of the same function
      // would stay in force.
      callee.parameters.forEach((parameter, index) => {
        const given = foldValue(call.arguments[index] ?? parameter.initializer, values);
        if (given) inner.set(parameter, given as ts.Expression);
        else inner.delete(parameter);
      });
      check(callee.body, inner, seen);
    };

    const propertyName = (name: ts.PropertyName, values: Values): string => {
      if (!ts.isComputedPropertyName(name)) return nameOf(name) ?? "";
      const folded = foldValue(name.expression, values);
      return folded && !isPropsMap(folded) && (ts.isStringLiteralLike(folded) || ts.isNumericLiteral(folded))
        ? folded.text
        : "";
    };

    const checkProperty = (property: ts.ObjectLiteralElementLike, values: Values, seen: ReadonlySet<ts.Node>): void => {
      if (ts.isSpreadAssignment(property)) return check(property.expression, values, seen);
      if (!ts.isPropertyAssignment(property) && !ts.isShorthandPropertyAssignment(property)) return;
      const initializer = ts.isPropertyAssignment(property) ? property.initializer : property.name;
      const name = propertyName(property.name, values);
      if (name === "transform") return check(initializer, values, seen);
      // Shadow offsets have a width and height of their own, where 0 is ordinary and hides
      // nothing.
      if (isStyleExport && name !== "shadowOffset" && name !== "textShadowOffset") check(initializer, values, seen);
      if (hides(name, foldValue(initializer, values), values, new Set())) {
        reportOnce(property, "UI_VISIBILITY", `${exportName} 的必要功能及其祖先不能通过 ${name} 隐藏。`);
      }
    };

    const check = (node: ts.Node | undefined, values: Values, path: ReadonlySet<ts.Node>): void => {
      const value = node && ts.isExpression(node) ? foldValue(node, values) : node;
      if (!value || isPropsMap(value) || path.has(value) || path.size > DEEPEST || ++steps > MOST_STEPS) return;
      const seen = new Set(path).add(value);
      const next = (inner: ts.Node | undefined) => check(inner, values, seen);

      if (ts.isArrayLiteralExpression(value)) value.elements.forEach(next);
      else if (ts.isConditionalExpression(value)) [value.whenTrue, value.whenFalse].forEach(next);
      else if (ts.isFunctionLike(value)) next((value as ts.FunctionLikeDeclaration).body);
      else if (ts.isBlock(value)) {
        // Other statements, such as loops and `switch`, aren't searched for returns. The condition
        // of an `if` isn't evaluated, so both of its branches are checked.
        value.statements
          .filter(
            (statement) => ts.isReturnStatement(statement) || ts.isIfStatement(statement) || ts.isBlock(statement),
          )
          .forEach(next);
      } else if (ts.isReturnStatement(value) || ts.isSpreadElement(value)) next(value.expression);
      else if (ts.isIfStatement(value)) [value.thenStatement, value.elseStatement].forEach(next);
      else if (ts.isCallExpression(value)) checkCall(value, values, seen);
      else if (ts.isElementAccessExpression(value)) {
        // The access is still unresolved here, so the whole list is checked: `[a, b][i]` is
        // reported if either element hides.
        const list = foldValue(value.expression, values);
        if (list && !isPropsMap(list) && ts.isArrayLiteralExpression(list)) next(list);
      } else if (ts.isObjectLiteralExpression(value)) {
        value.properties.forEach((property) => checkProperty(property, values, seen));
      } else if (ts.isIdentifier(value)) {
        const declaration = declarationOf(value);
        if (declaration && ts.isFunctionDeclaration(declaration)) next(declaration);
      }
    };
    check(style, styleValues, new Set());
  };
}

export type CheckStyleVisibility = ReturnType<typeof createStyleVisibility>;

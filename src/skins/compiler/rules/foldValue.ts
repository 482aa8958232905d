/*
 * Evaluates constant expressions on the syntax tree, without running anything. `foldValue` starts
 * `fold`, which tries declarations, then members, then calculations, and each of these calls back
 * through `next` for its inner expressions. Undefined from a helper means that it doesn't apply or
 * can't tell, and `fold` then returns the node itself. Results are nodes, partly newly made ones,
 * or a props map, so callers must check what they got. The step counter is shared by the whole
 * run.
 */
import type ts from "typescript";
import type { Syntax } from "./syntax";

/** What is passed for each property. */
export type PropsMap = ReadonlyMap<string, ts.Expression>;

/** The known values of variables and parameters. */
export type Values = ReadonlyMap<ts.Node, ts.Expression | PropsMap>;

export type Folded = ts.Node | PropsMap | undefined;

/** Far deeper than constants lead in practice, and far less than the phone's stack holds. */
const DEEPEST = 60;
/**
 * `DEEPEST` limits a single chain, this the total work. With `b = a + a`, `c = b + b` and so on,
 * each link doubles the steps: twenty links stay shallow but would take over a million.
 */
const MOST_STEPS = 5_000;

export const isPropsMap = (value: Folded): value is PropsMap => value instanceof Map;

const arithmetic: Record<string, (a: number, b: number) => number> = {
  "+": (a, b) => a + b,
  "-": (a, b) => a - b,
  "*": (a, b) => a * b,
  "/": (a, b) => a / b,
  "%": (a, b) => a % b,
  "**": (a, b) => a ** b,
  "&": (a, b) => a & b,
  "|": (a, b) => a | b,
  "^": (a, b) => a ^ b,
  "<<": (a, b) => a << b,
  ">>": (a, b) => a >> b,
  ">>>": (a, b) => a >>> b,
};

/**
 * Works out the value of an expression from the source alone. An expression without a known value is returned as it is.
 */
export function createFolder({ ts, checker, unwrapExpression, declarationOf, isConst, isDeclaredIn, nameOf }: Syntax) {
  let steps = 0;

  // Reads `4` and `-4`, the two forms that `literal` makes. Anything else must be folded first.
  function numericValue(node: Folded): number | undefined {
    if (!node || isPropsMap(node)) return undefined;
    if (ts.isNumericLiteral(node)) return Number(node.text);
    if (!ts.isPrefixUnaryExpression(node) || node.operator !== ts.SyntaxKind.MinusToken) return undefined;
    return ts.isNumericLiteral(node.operand) ? -Number(node.operand.text) : undefined;
  }

  // The syntax has no negative literals, so -3 is built as a minus sign before `3`. Infinity and
  // NaN give undefined, which leaves an expression such as `1 / 0` as it is.
  function literal(value: number | undefined): ts.Expression | undefined {
    if (value === undefined || !Number.isFinite(value)) return undefined;
    const positive = ts.factory.createNumericLiteral(Math.abs(value));
    return value < 0 ? ts.factory.createPrefixUnaryExpression(ts.SyntaxKind.MinusToken, positive) : positive;
  }

  /** `path` holds the nodes that led here, so that a constant that uses itself doesn't go on for ever. */
  function fold(expression: ts.Expression | undefined, values: Values, path: ReadonlySet<ts.Node>): Folded {
    const node = unwrapExpression(expression);
    if (!node || path.has(node) || path.size > DEEPEST || ++steps > MOST_STEPS) return node;
    // A copy for each branch, so that only nodes on the way here count as a cycle. With one shared
    // set, the second `a` in `x * a + a` could be refused for having led through the same
    // initializer.
    const seen = new Set(path).add(node);
    const next = (inner: ts.Expression | undefined) => fold(inner, values, seen);

    if (ts.isStringLiteralLike(node) || ts.isNumericLiteral(node)) return node;
    return foldDeclared(node, values, next) ?? foldMember(node, values, next) ?? foldComputed(node, next) ?? node;
  }

  type Next = (inner: ts.Expression | undefined) => Folded;

  function declaredBy(node: ts.Node): ts.Declaration | undefined {
    const declaration = declarationOf(ts.isPropertyAccessExpression(node) ? node.name : node);
    // For `{ size }`, the declaration is the property itself, which has no initializer. The
    // checker leads on to the variable `size`.
    if (!declaration || !ts.isShorthandPropertyAssignment(declaration)) return declaration;
    return checker.getShorthandAssignmentValueSymbol(declaration)?.valueDeclaration;
  }

  function foldDeclared(node: ts.Expression, values: Values, next: Next): Folded {
    const declaration = declaredBy(node);
    if (!declaration) return undefined;
    // Values known in the scope come first: a parameter has no value of its own, only the one
    // passed for this entry.
    const known = values.get(declaration);
    if (known) return isPropsMap(known) ? known : next(known);
    if (isConst(declaration) && ts.isIdentifier(declaration.name)) return next(declaration.initializer);
    if (ts.isPropertyAssignment(declaration)) return next(declaration.initializer);
    return ts.isBindingElement(declaration) ? foldBound(declaration, values, next) : undefined;
  }

  function foldBound(element: ts.BindingElement, values: Values, next: Next): Folded {
    const { parent: pattern } = element;
    const owner = pattern.parent;
    if (!ts.isVariableDeclaration(owner) && !ts.isParameter(owner)) return undefined;
    const source = isConst(owner) ? owner.initializer : values.get(owner);
    if (!source) return undefined;
    const base = isPropsMap(source) ? source : next(source);
    if (element.dotDotDotToken) {
      if (!isPropsMap(base) || !ts.isObjectBindingPattern(pattern)) return undefined;
      // The rest holds what its siblings don't take: `{ size, ...rest }` of `size` and `color`
      // gives a map with `color` alone. This needs a props map; the rest of an object literal
      // stays unknown.
      const taken = pattern.elements
        .filter((other) => other !== element)
        .map(({ propertyName, name }) => nameOf(propertyName ?? name));
      return new Map([...base].filter(([name]) => !taken.includes(name)));
    }
    // In an array pattern, the position is the key, and gaps count: in `const [, b] = [4, 7]`, `b`
    // has the key "1" and gives 7.
    const key = ts.isArrayBindingPattern(pattern)
      ? String(pattern.elements.indexOf(element))
      : nameOf(element.propertyName ?? element.name);
    return key === undefined ? undefined : memberOf(base, key, values, next);
  }

  function foldMember(node: ts.Expression, values: Values, next: Next): Folded {
    if (ts.isPropertyAccessExpression(node)) return memberOf(next(node.expression), node.name.text, values, next);
    if (!ts.isElementAccessExpression(node)) return undefined;
    // The index is folded too, so `sizes[1 + 1]` reads the key "2". An index that doesn't end in a
    // literal leaves the value unknown.
    const index = next(node.argumentExpression);
    if (!index || isPropsMap(index) || !(ts.isStringLiteralLike(index) || ts.isNumericLiteral(index))) return undefined;
    return memberOf(next(node.expression), index.text, values, next);
  }

  function memberOf(base: Folded, key: string, values: Values, next: Next): Folded {
    if (!base) return undefined;
    const known = isPropsMap(base) ? base : values.get(declarationOf(base) ?? base);
    // A props map is complete, so a missing key is known to be undefined. That is returned as an
    // identifier, since a bare undefined would mean that nothing is known.
    if (isPropsMap(known)) return known.has(key) ? next(known.get(key)) : ts.factory.createIdentifier("undefined");
    if (isPropsMap(base)) return undefined;
    if (ts.isArrayLiteralExpression(base)) {
      // A spread up to the wanted place shifts the positions: `[1, ...more][0]` is 1, but `[1,
      // ...more, 9][2]` is unknown. A key such as `length` becomes NaN, which finds no element and
      // so gives undefined.
      const before = base.elements.slice(0, Number(key) + 1);
      return before.some(ts.isSpreadElement) ? undefined : next(base.elements[Number(key)]);
    }
    if (!ts.isObjectLiteralExpression(base)) return undefined;
    // The last property of a name wins, as it does at run time.
    const property = base.properties.findLast(({ name }) => name && nameOf(name as ts.PropertyName) === key);
    if (!property) return undefined;
    // A spread that follows may bring another value.
    if (base.properties.slice(base.properties.indexOf(property)).some(ts.isSpreadAssignment)) return undefined;
    if (ts.isPropertyAssignment(property)) return next(property.initializer);
    // Methods and accessors have no value that could be read here.
    return ts.isShorthandPropertyAssignment(property) ? next(property.name) : undefined;
  }

  function foldComputed(node: ts.Expression, next: Next): Folded {
    if (ts.isCallExpression(node)) return foldCall(node, next);
    if (ts.isPrefixUnaryExpression(node)) {
      const value = numericValue(next(node.operand));
      if (value === undefined) return undefined;
      if (node.operator === ts.SyntaxKind.PlusToken) return literal(value);
      if (node.operator === ts.SyntaxKind.MinusToken) return literal(-value);
      // Other prefix operators, such as `!`, stay unfolded.
      return node.operator === ts.SyntaxKind.TildeToken ? literal(~value) : undefined;
    }
    if (!ts.isBinaryExpression(node)) return undefined;
    const operator = ts.tokenToString(node.operatorToken.kind) ?? "";
    if (!Object.hasOwn(arithmetic, operator)) return undefined;
    // Both sides are folded first: in `2 + 3 * 4`, the right side becomes 12 and the result 14.
    // Two strings are joined, but a string and a number are left alone.
    const [left, right] = [next(node.left), next(node.right)];
    const [a, b] = [numericValue(left), numericValue(right)];
    if (a !== undefined && b !== undefined) return literal(arithmetic[operator]!(a, b));
    const areTexts = operator === "+" && left && right && !isPropsMap(left) && !isPropsMap(right);
    return areTexts && ts.isStringLiteralLike(left) && ts.isStringLiteralLike(right)
      ? ts.factory.createStringLiteral(left.text + right.text)
      : undefined;
  }

  function foldCall(node: ts.CallExpression, next: Next): Folded {
    const { expression: callee, arguments: given } = node;
    if (!ts.isPropertyAccessExpression(callee)) return undefined;
    const name = callee.name.text;
    // `create` from React Native, as in `StyleSheet.create`, stands for its argument. The
    // declaration is checked because a skin may have a `create` of its own.
    if (name === "create" && given.length === 1 && isDeclaredIn(declarationOf(callee.name), "/react-native/")) {
      return next(given[0]);
    }
    const isMath = ts.isIdentifier(callee.expression) && callee.expression.text === "Math";
    if (!isMath || !/^(min|max|round|floor|ceil|abs)$/.test(name)) return undefined;
    // A local object named `Math` fails here, as its members aren't declared in TypeScript's
    // library.
    if (!isDeclaredIn(declarationOf(callee.name), "/typescript/lib/")) return undefined;
    const numbers = given.map((argument) => numericValue(next(argument)));
    // One unknown argument makes the whole result unknown. `Math.max()` without arguments gives
    // -Infinity, which `literal` refuses.
    if (numbers.some((number) => number === undefined)) return undefined;
    return literal((Math[name as "min"] as (...values: number[]) => number)(...(numbers as number[])));
  }

  return {
    numericValue,
    foldValue(expression: ts.Expression | undefined, values: Values): Folded {
      // Each call from outside gets the full number of steps. Inner folding must go through
      // `next`, or it would reset the count.
      steps = 0;
      return fold(expression, values, new Set());
    },
  };
}

export type Folder = ReturnType<typeof createFolder>;

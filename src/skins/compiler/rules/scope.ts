import type ts from "typescript";
import { mergeLists, simplifyGuards, type Branch, type Guards } from "./branches";
import type { Values } from "./foldValue";
import type { Syntax } from "./syntax";

// A path names a value by the way that leads to it from the props of the export: "submit.onPress". The props themselves
// are "". Attributes of a component inside the project first get paths of their own, such as "$3.action". If such an
// attribute passes on a value that has a path, that path replaces the attribute's own.

/** The nodes that were passed for a path, with the scope in which their names have a meaning. */
type Passed = { nodes: readonly ts.Node[]; scope: Scope };

export type Scope = {
  /** The paths of parameters and of what is taken out of them. */
  paths: ReadonlyMap<ts.Node | string, string>;
  values: Values;
  /** The components that are being followed, so that none is entered again inside itself. */
  visiting: ReadonlySet<ts.Node>;
  // Results for this scope. Without them, constants that use each other would double the work each time.
  drawn: Map<ts.Node, readonly Branch[]>;
  whenTrue: Map<ts.Node, readonly Guards[]>;
  whenFalse: Map<ts.Node, readonly Guards[]>;
};

export const createScope = (scope: Pick<Scope, "paths" | "values" | "visiting">): Scope => ({
  ...scope,
  drawn: new Map(),
  whenTrue: new Map(),
  whenFalse: new Map(),
});

const DEEPEST = 60;
const MOST_GUARDS = 64;
const join = (path: string, name: string): string => [path, name].filter(Boolean).join(".");

/** Knows what the names in one export stand for, and which conditions exclude each other. */
export function createResolver({ ts, checker, unwrapExpression, declarationOf, isConst, nameOf }: Syntax) {
  const replacements = new Map<string, string>();
  const passed = new Map<string, Passed>();
  const spreads = new Map<string, { path: string; type: ts.Type }[]>();

  function memberPath(path: string, name: string): string {
    const member = join(path, name);
    const known = replacements.get(member);
    if (known !== undefined || passed.has(member)) return known ?? member;
    // The value was passed as an object literal: the member is looked up there.
    const owner = passed.get(path);
    const literal = owner?.nodes.length === 1 ? unwrapExpression(owner.nodes[0] as ts.Expression) : undefined;
    if (owner && literal && ts.isObjectLiteralExpression(literal)) {
      const property = literal.properties.findLast((one) => one.name && nameOf(one.name as ts.PropertyName) === name);
      const value = property && (ts.isPropertyAssignment(property) ? property.initializer : property.name);
      if (value && ts.isExpression(value)) return pass(member, value, owner.scope);
    }
    const source = spreads.get(path)?.findLast(({ type }) => checker.getPropertyOfType(type, name));
    return source ? memberPath(source.path, name) : member;
  }

  /** Records what was passed for a path, and gives the path that stands for it from now on. */
  function pass(path: string, expression: ts.Expression, scope: Scope): string {
    const origin = propsPathOf(expression, scope);
    if (origin === undefined) passed.set(path, { nodes: [expression], scope });
    else replacements.set(path, origin);
    return origin ?? path;
  }

  function propsPathOf(expression: ts.Expression | undefined, scope: Scope, depth = 0): string | undefined {
    const node = unwrapExpression(expression);
    if (!node || depth > DEEPEST) return undefined;
    const owner = (inner: ts.Expression, name: string) => {
      const path = propsPathOf(inner, scope, depth + 1);
      return path === undefined ? undefined : memberPath(path, name);
    };
    if (ts.isPropertyAccessExpression(node)) return owner(node.expression, node.name.text);
    if (ts.isElementAccessExpression(node)) {
      return ts.isStringLiteral(node.argumentExpression)
        ? owner(node.expression, node.argumentExpression.text)
        : undefined;
    }
    if (!ts.isIdentifier(node)) return undefined;
    const declaration = declarationOf(node);
    const known = scope.paths.get(declaration ?? node.text);
    if (known !== undefined || !declaration) return known;
    if (isConst(declaration)) return propsPathOf(declaration.initializer, scope, depth + 1);
    if (!ts.isBindingElement(declaration) || !ts.isObjectBindingPattern(declaration.parent)) return undefined;
    const variable = declaration.parent.parent;
    const name = nameOf(declaration.propertyName ?? declaration.name);
    return isConst(variable) && name !== undefined && !declaration.dotDotDotToken
      ? owner(variable.initializer, name)
      : undefined;
  }

  /** What stands behind a name: a constant's value, or what was passed for a parameter. */
  function originOf(expression: ts.Expression, scope: Scope, depth = 0): Passed {
    const node = unwrapExpression(expression);
    const itself = { nodes: [node], scope };
    if (depth > DEEPEST) return itself;
    const path = propsPathOf(node, scope);
    const given = path === undefined ? undefined : passed.get(path);
    if (given)
      return given.nodes.length === 1 ? originOf(given.nodes[0] as ts.Expression, given.scope, depth + 1) : given;
    const declaration = ts.isIdentifier(node) && path === undefined ? declarationOf(node) : undefined;
    return isConst(declaration) && ts.isIdentifier(declaration.name)
      ? originOf(declaration.initializer, scope, depth + 1)
      : itself;
  }

  function conditionKey(expression: ts.Expression, scope: Scope, depth = 0): string {
    const node = unwrapExpression(expression);
    const path = propsPathOf(node, scope);
    if (path !== undefined) return path;
    if (ts.isStringLiteral(node)) return JSON.stringify(node.text);
    if (ts.isBinaryExpression(node) && depth < DEEPEST) {
      const { left, operatorToken, right } = node;
      return conditionKey(left, scope, depth + 1) + operatorToken.getText() + conditionKey(right, scope, depth + 1);
    }
    return node.getText().replace(/\s/g, "");
  }

  /** Whether a value is always true or always false; most aren't. */
  function constantTruth(node: ts.Node, scope: Scope): boolean | undefined {
    if (node.kind === ts.SyntaxKind.TrueKeyword) return true;
    if (node.kind === ts.SyntaxKind.FalseKeyword || node.kind === ts.SyntaxKind.NullKeyword) return false;
    if (ts.isStringLiteralLike(node)) return node.text !== "";
    if (ts.isNumericLiteral(node)) return Number(node.text) !== 0;
    if (ts.isJsxElement(node) || ts.isJsxSelfClosingElement(node) || ts.isJsxFragment(node)) return true;
    if (ts.isObjectLiteralExpression(node) || ts.isArrayLiteralExpression(node) || ts.isFunctionLike(node)) return true;
    if (!ts.isExpression(node)) return undefined;
    if (ts.isIdentifier(node) && node.text === "undefined") return false;
    // An attribute that the element doesn't pass is undefined.
    const [attribute] = /^\$\d+\.[^.]+/.exec(propsPathOf(node, scope) ?? "") ?? [];
    return attribute !== undefined && !passed.has(attribute) ? false : undefined;
  }

  function guardsOf(expression: ts.Expression, truth: boolean, scope: Scope, depth: number): readonly Guards[] {
    const origin = originOf(expression, scope);
    if (origin.nodes.length !== 1) return truth ? [new Map()] : [];
    const node = origin.nodes[0] as ts.Expression;
    const next = (inner: ts.Expression, wanted: boolean) => conditionGuards(inner, wanted, origin.scope, depth + 1);
    const single = (key: string, value: boolean): Guards[] => [new Map([[key, value]])];

    const constant = constantTruth(node, origin.scope);
    if (constant !== undefined) return constant === truth ? [new Map()] : [];
    if (ts.isPrefixUnaryExpression(node) && node.operator === ts.SyntaxKind.ExclamationToken)
      return next(node.operand, !truth);
    if (ts.isCallExpression(node) && node.expression.getText() === "Boolean" && node.arguments.length === 1) {
      return next(node.arguments[0]!, truth);
    }
    if (ts.isBinaryExpression(node)) {
      const { left, right } = node;
      const operator = node.operatorToken.kind;
      const isAnd = operator === ts.SyntaxKind.AmpersandAmpersandToken;
      if (isAnd || operator === ts.SyntaxKind.BarBarToken) {
        const [a, b] = [next(left, truth), next(right, truth)];
        return isAnd === truth ? mergeLists(a, b) : [...a, ...b];
      }
      const isEqual = operator === ts.SyntaxKind.EqualsEqualsEqualsToken;
      if (isEqual || operator === ts.SyntaxKind.ExclamationEqualsEqualsToken) {
        const key = `${conditionKey(left, origin.scope)}===${conditionKey(right, origin.scope)}`;
        return single(key, truth === isEqual);
      }
    }
    return single(conditionKey(node, origin.scope), truth);
  }

  /**
   * The cases in which a condition is true, or false. A condition with too many cases counts as a single one that can't
   * be taken apart.
   */
  function conditionGuards(expression: ts.Expression, truth: boolean, scope: Scope, depth = 0): readonly Guards[] {
    const known = truth ? scope.whenTrue : scope.whenFalse;
    const before = known.get(expression);
    if (before) return before;
    const guards = depth > DEEPEST ? undefined : simplifyGuards(guardsOf(expression, truth, scope, depth));
    const isTooLong = !guards || guards.length > MOST_GUARDS;
    const answer = isTooLong ? [new Map([[conditionKey(expression, scope), truth]])] : guards;
    known.set(expression, answer);
    return answer;
  }

  return { memberPath, pass, passed, spreads, propsPathOf, originOf, conditionGuards };
}

export type Resolver = ReturnType<typeof createResolver>;

import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import type { TypeScript } from "../types";

/**
 * The name of the file in which a requirement's condition is parsed. It belongs to no program, so its names have no
 * declarations.
 */
export const CONDITION_FILE = "condition.ts";

/** A function that a call or an element leads into. */
export type LocalFunction = (ts.FunctionDeclaration | ts.FunctionExpression | ts.ArrowFunction) & {
  body: ts.ConciseBody;
};

const known = new WeakMap<ts.TypeChecker, Syntax>();

/** Answers questions about a program's syntax that the rules share, and remembers the answers. */
export function syntaxOf(ts: TypeScript, program: ts.Program): Syntax {
  const checker = program.getTypeChecker();
  const syntax = known.get(checker) ?? createSyntax(ts, checker);
  known.set(checker, syntax);
  return syntax;
}

function createSyntax(ts: TypeScript, checker: ts.TypeChecker) {
  /** Without parentheses, type assertions and "!". */
  function unwrapExpression(node: ts.Expression): ts.Expression;
  function unwrapExpression(node: ts.Expression | undefined): ts.Expression | undefined;
  function unwrapExpression(node: ts.Expression | undefined): ts.Expression | undefined {
    let inner = node;
    while (
      inner &&
      (ts.isParenthesizedExpression(inner) ||
        ts.isAsExpression(inner) ||
        ts.isTypeAssertionExpression(inner) ||
        ts.isNonNullExpression(inner))
    ) {
      inner = inner.expression;
    }
    return inner;
  }

  const target = (symbol: ts.Symbol | undefined): ts.Symbol | undefined =>
    symbol && symbol.flags & ts.SymbolFlags.Alias ? checker.getAliasedSymbol(symbol) : symbol;

  /** What a file offers to others; nothing when it is no module. */
  function exportsOf(file: ts.SourceFile | undefined): ts.Symbol[] {
    const module = file && checker.getSymbolAtLocation(file);
    return module ? checker.getExportsOfModule(module) : [];
  }

  const declarations = new Map<ts.Node, ts.Declaration | undefined>();

  function declarationOf(node: ts.Node): ts.Declaration | undefined {
    if (declarations.has(node)) return declarations.get(node);
    // Nodes that the compiler made itself have no place in a file.
    const isComputed = node.pos < 0 || node.getSourceFile().fileName === CONDITION_FILE;
    const symbol = isComputed ? undefined : target(checker.getSymbolAtLocation(node));
    const declaration = symbol?.valueDeclaration ?? symbol?.declarations?.[0];
    declarations.set(node, declaration);
    return declaration;
  }

  const isConst = (node: ts.Node | undefined): node is ts.VariableDeclaration & { initializer: ts.Expression } =>
    node !== undefined &&
    ts.isVariableDeclaration(node) &&
    node.initializer !== undefined &&
    ts.isVariableDeclarationList(node.parent) &&
    (node.parent.flags & ts.NodeFlags.BlockScoped) === ts.NodeFlags.Const;

  const isDeclaredIn = (node: ts.Node | undefined, folder: string): boolean =>
    node !== undefined && node.getSourceFile().fileName.includes(folder);

  const isFunction = (node: ts.Node | undefined): node is LocalFunction =>
    node !== undefined &&
    (ts.isFunctionDeclaration(node) || ts.isFunctionExpression(node) || ts.isArrowFunction(node)) &&
    node.body !== undefined;

  /** Whether this calls a function of React. */
  function isReactCall(node: ts.Node, name: string): node is ts.CallExpression {
    if (!ts.isCallExpression(node)) return false;
    const { expression } = node;
    const callee = ts.isPropertyAccessExpression(expression) ? expression.name : expression;
    if (!ts.isIdentifier(callee)) return false;
    const declaration = declarationOf(callee) as ts.NamedDeclaration | undefined;
    return declaration?.name?.getText() === name && isDeclaredIn(declaration, "/node_modules/@types/react/");
  }

  /** The function of the project that an expression stands for, also where React wraps it. */
  function functionOf(node: ts.Expression | undefined, depth = 0): LocalFunction | undefined {
    const inner = unwrapExpression(node);
    if (!inner || depth > 20) return undefined;
    if (isFunction(inner)) return inner;
    for (const wrapper of ["memo", "forwardRef", "useCallback"]) {
      if (isReactCall(inner, wrapper)) return functionOf(inner.arguments[0], depth + 1);
    }
    if (!ts.isIdentifier(inner) && !ts.isPropertyAccessExpression(inner)) return undefined;
    const declaration = declarationOf(ts.isIdentifier(inner) ? inner : inner.name);
    if (!declaration || !declaration.getSourceFile().fileName.startsWith(PROJECT_FOLDER)) return undefined;
    if (isFunction(declaration)) return declaration;
    return isConst(declaration) ? functionOf(declaration.initializer, depth + 1) : undefined;
  }

  const nameOf = (name: ts.PropertyName | ts.BindingName): string | undefined =>
    ts.isIdentifier(name) || ts.isStringLiteralLike(name) || ts.isNumericLiteral(name) ? name.text : undefined;

  /** The name of an attribute; none for a spread, a computed or a namespaced one. */
  const attributeName = (attribute: ts.JsxAttributeLike | ts.ObjectLiteralElementLike): string | undefined => {
    const { name } = attribute;
    return name && !ts.isJsxNamespacedName(name) && !ts.isComputedPropertyName(name) ? nameOf(name) : undefined;
  };

  return {
    ts,
    checker,
    unwrapExpression,
    target,
    exportsOf,
    declarationOf,
    isConst,
    isDeclaredIn,
    isFunction,
    isReactCall,
    functionOf,
    nameOf,
    attributeName,
  };
}

export type Syntax = ReturnType<typeof createSyntax>;

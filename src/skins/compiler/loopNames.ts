/*
 * Answers questions about the names of a loop by reading its syntax, without a type checker. Names
 * from the head and the body are collected first, and then functions in the body are searched for
 * them.
 */
import type ts from "typescript";
import type { TypeScript } from "./types";

export type Loop = ts.IterationStatement;

/** Finds the names that a loop declares anew in each round, and whether a function remembers them. */
export function createLoopNames(ts: TypeScript) {
  const isLoop = (node: ts.Node): node is Loop => ts.isIterationStatement(node, false);
  // `let` and `const` lists carry a block-scoped flag, and `var` lists don't.
  const isVar = (list: ts.VariableDeclarationList) => !(list.flags & ts.NodeFlags.BlockScoped);

  // `{ a, b: [c, , d] }` gives a, c and d: the key `b` binds nothing, and the gap is skipped.
  const boundNames = (name: ts.BindingName): string[] =>
    ts.isIdentifier(name)
      ? [name.text]
      : name.elements.flatMap((element) => (ts.isOmittedExpression(element) ? [] : boundNames(element.name)));
  const namesOf = (list: ts.VariableDeclarationList) => list.declarations.flatMap(({ name }) => boundNames(name));

  function headNames(loop: Loop): string[] {
    // `while` and `do` have no initializer, and `for (x of xs)` declares nothing, so they give an
    // empty list.
    const head =
      ts.isForStatement(loop) || ts.isForOfStatement(loop) || ts.isForInStatement(loop) ? loop.initializer : undefined;
    return head && ts.isVariableDeclarationList(head) && !isVar(head) ? namesOf(head) : [];
  }

  function roundNames(loop: Loop): Set<string> {
    const names = new Set(headNames(loop));
    const collect = (node: ts.Node): void => {
      if (ts.isVariableDeclarationList(node) && !isVar(node)) namesOf(node).forEach((name) => names.add(name));
      if ((ts.isFunctionDeclaration(node) || ts.isClassDeclaration(node)) && node.name) names.add(node.name.text);
      // Stops at functions, because what they declare belongs to a call and not to the round.
      if (!ts.isFunctionLike(node)) ts.forEachChild(node, collect);
    };
    collect(loop.statement);
    return names;
  }

  /** Whether a function that is made in the loop uses a name that each round declares anew. */
  function keepsRound(loop: Loop): boolean {
    const names = roundNames(loop);
    // Compares text without regard to scopes: if the loop declares `x`, then `(x) => x` counts as
    // a mention, too.
    const mentions = (node: ts.Node): boolean =>
      (ts.isIdentifier(node) && names.has(node.text)) || Boolean(ts.forEachChild(node, mentions));
    // The value of a class field is computed when an instance is made, which can be after the
    // round, so it counts like a function.
    const hasFunction = (node: ts.Node): boolean =>
      ts.isFunctionLike(node) || ts.isPropertyDeclaration(node)
        ? Boolean(ts.forEachChild(node, mentions))
        : Boolean(ts.forEachChild(node, hasFunction));
    return names.size > 0 && hasFunction(loop.statement);
  }

  return { isLoop, isVar, namesOf, headNames, keepsRound };
}

export type LoopNames = ReturnType<typeof createLoopNames>;

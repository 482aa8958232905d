/*
 * Turns the body of a function into branches by walking its statements with a running list of
 * guards, the conditions under which the next statement is reached. A `return` adds its branches
 * to the shared `found` array under those guards, and an `if` splits the list and joins what is
 * left of both sides. Guards that survive the last statement become branches without occurrences.
 */
import type ts from "typescript";
import type { TypeScript } from "../types";
import {
  guardBranches,
  mergeLists,
  NO_GUARDS,
  simplifyBranches,
  simplifyGuards,
  type Branch,
  type Guards,
} from "./branches";
import { MOST_BRANCHES, type Branching } from "./branching";
import type { Resolver, Scope } from "./scope";

type Input = {
  ts: TypeScript;
  conditionGuards: Resolver["conditionGuards"];
  limited: Branching["limited"];
  /** Called for a statement that can't be followed. */
  onUnknown: (statement: ts.Statement) => void;
  render: (node: ts.Node | undefined, scope: Scope) => readonly Branch[];
};

/** Finds the branches of a function's body: each `return` draws under the conditions that lead to it. */
export function createBodyReader({ ts, conditionGuards, limited, onUnknown, render }: Input) {
  // None of these can hold a `return` of this function, so the guards stay as they are. A loop,
  // `switch` or `try` can, and goes to `onUnknown`.
  const isPassive = (statement: ts.Statement): boolean =>
    ts.isVariableStatement(statement) ||
    ts.isExpressionStatement(statement) ||
    ts.isFunctionDeclaration(statement) ||
    ts.isClassDeclaration(statement) ||
    ts.isTypeAliasDeclaration(statement) ||
    ts.isInterfaceDeclaration(statement) ||
    ts.isEmptyStatement(statement);

  /**
   * Adds the branches of each `return` to `found`. Gives the conditions under which the statements run to their end.
   */
  function walk(statements: readonly ts.Statement[], start: readonly Guards[], scope: Scope, found: Branch[]) {
    let guards = start;
    for (const statement of statements) {
      if (ts.isReturnStatement(statement)) {
        found.push(...guardBranches(render(statement.expression, scope), guards));
        // An empty list means that no path gets past this statement. The statements after it in
        // the same list aren't visited.
        return [];
      }
      if (ts.isBlock(statement)) guards = walk(statement.statements, guards, scope, found);
      else if (ts.isIfStatement(statement)) guards = walkIf(statement, guards, scope, found);
      else if (!isPassive(statement)) onUnknown(statement);
    }
    return guards;
  }

  function walkIf(statement: ts.IfStatement, guards: readonly Guards[], scope: Scope, found: Branch[]) {
    const { expression, thenStatement, elseStatement } = statement;
    const yes = mergeLists(guards, conditionGuards(expression, true, scope));
    const no = mergeLists(guards, conditionGuards(expression, false, scope));
    // For `if (a) return x; return y;` the first side gives nothing and `no` holds "a is false",
    // so `y` is drawn under that condition alone.
    const rest = simplifyGuards([
      ...walk([thenStatement], yes, scope, found),
      ...(elseStatement ? walk([elseStatement], no, scope, found) : no),
    ]);
    if (rest.length <= MOST_BRANCHES) return rest;
    limited(asBranches(rest), statement);
    // Gives up the conditions but keeps the walk going: an empty list would mean that both sides
    // had returned.
    return [NO_GUARDS];
  }

  /** A function that ends without `return` draws nothing. */
  const asBranches = (list: readonly Guards[]): Branch[] => list.map((guards) => ({ guards, occurrences: [] }));

  return (body: ts.ConciseBody, scope: Scope): readonly Branch[] => {
    if (!ts.isBlock(body)) return render(body, scope);
    const found: Branch[] = [];
    const rest = walk(body.statements, [NO_GUARDS], scope, found);
    return limited(simplifyBranches([...found, ...asBranches(rest)]), body);
  };
}

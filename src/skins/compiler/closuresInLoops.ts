import type ts from "typescript";
import { createLoopNames, type Loop } from "./loopNames";
import { createRounds } from "./loopRounds";
import type { TypeScript } from "./types";

// The phone's engine gives a script that is evaluated as text one scope per function, not one per round of a loop:
// functions made in a loop would all see the last round. A loop with such functions therefore runs each round in a
// function of its own:
//
//   for (const row of rows) { if (!row) break; list.push(() => row); }
//   for (const row of rows) { const exit = ((row) => { if (!row) return 1; list.push(() => row); })(row); if (exit === 1) break; }

export function closuresInLoops(ts: TypeScript): ts.TransformerFactory<ts.SourceFile> {
  const loopNames = createLoopNames(ts);
  const { isLoop, headNames, keepsRound } = loopNames;

  const isAssignment = (kind: ts.SyntaxKind) =>
    kind >= ts.SyntaxKind.FirstAssignment && kind <= ts.SyntaxKind.LastAssignment;

  /** Whether any node below passes the test. Nodes inside functions don't count. */
  const some = (node: ts.Node, test: (node: ts.Node) => boolean): boolean =>
    Boolean(ts.forEachChild(node, (child) => test(child) || (!ts.isFunctionLike(child) && some(child, test))));

  return (context) => {
    const { factory: f } = context;
    const createRound = createRounds(ts, context, loopNames);

    function callRound(loop: Loop, parameters: string[], statements: ts.Statement[]): ts.Expression {
      const hasYield = some(loop.statement, ts.isYieldExpression);
      const isAsync = some(
        loop.statement,
        (node) => ts.isAwaitExpression(node) || (ts.isForOfStatement(node) && Boolean(node.awaitModifier)),
      );
      const modifiers = isAsync ? [f.createModifier(ts.SyntaxKind.AsyncKeyword)] : undefined;
      const declared = parameters.map((name) => f.createParameterDeclaration(undefined, undefined, name));
      const given = parameters.map((name) => f.createIdentifier(name));
      const body = f.createBlock(statements, true);
      if (hasYield) {
        const star = f.createToken(ts.SyntaxKind.AsteriskToken);
        const round = f.createFunctionExpression(modifiers, star, undefined, undefined, declared, undefined, body);
        const call = f.createPropertyAccessExpression(f.createParenthesizedExpression(round), "call");
        return f.createYieldExpression(star, f.createCallExpression(call, undefined, [f.createThis(), ...given]));
      }
      const round = f.createArrowFunction(modifiers, undefined, declared, undefined, undefined, body);
      const call = f.createCallExpression(f.createParenthesizedExpression(round), undefined, given);
      return isAsync ? f.createAwaitExpression(call) : call;
    }

    function declare(name: ts.Identifier, flags: ts.NodeFlags, value?: ts.Expression): ts.Statement {
      const declaration = f.createVariableDeclaration(name, undefined, undefined, value);
      return f.createVariableStatement(undefined, f.createVariableDeclarationList([declaration], flags));
    }

    /** A round may change the counter of a `for` loop. The loop then has to go on with the changed value. */
    function withCounters(loop: Loop, statements: ts.Statement[]) {
      const counters = ts.isForStatement(loop) ? headNames(loop) : [];
      const moves = (node: ts.Node): boolean => {
        const changed =
          ts.isBinaryExpression(node) && isAssignment(node.operatorToken.kind)
            ? node.left
            : ts.isPrefixUnaryExpression(node) || ts.isPostfixUnaryExpression(node)
              ? node.operand
              : undefined;
        const mentions = (part: ts.Node): boolean =>
          (ts.isIdentifier(part) && counters.includes(part.text)) || Boolean(ts.forEachChild(part, mentions));
        return (changed !== undefined && mentions(changed)) || Boolean(ts.forEachChild(node, moves));
      };
      if (counters.length === 0 || !moves(loop.statement)) return { statements, before: [], after: [] };
      const moved = f.createUniqueName("moved");
      const names = () => f.createArrayLiteralExpression(counters.map((name) => f.createIdentifier(name)));
      const assign = (to: ts.Expression, value: ts.Expression) =>
        f.createExpressionStatement(f.createAssignment(to, value));
      return {
        statements: [
          f.createTryStatement(f.createBlock(statements, true), undefined, f.createBlock([assign(moved, names())])),
        ],
        before: [declare(moved, ts.NodeFlags.Let)],
        after: [assign(names(), moved)],
      };
    }

    function separateRounds(loop: Loop): { loop: Loop; vars: Set<string> } {
      const { statements, exits, vars, returns } = createRound(loop);
      const counted = withCounters(loop, statements);
      const exit = f.createUniqueName("exit");
      const call = callRound(loop, headNames(loop), counted.statements);
      const exitIs = (index: number) => f.createStrictEquality(exit, f.createNumericLiteral(index + 1));
      const body = [
        ...counted.before,
        exits.length > 0 || returns ? declare(exit, ts.NodeFlags.Const, call) : f.createExpressionStatement(call),
        ...counted.after,
        ...exits.map((statement, index) => f.createIfStatement(exitIs(index), statement)),
        ...(returns
          ? [f.createIfStatement(exit, f.createReturnStatement(f.createElementAccessExpression(exit, 0)))]
          : []),
      ];
      const replaced = ts.visitEachChild(
        loop,
        (child) => (child === loop.statement ? f.createBlock(body, true) : child),
        context,
      );
      return { loop: replaced, vars };
    }

    /** Rewrites inner loops first. The jumps that they pass on to an outer loop are then rewritten with that loop. */
    const visit = (node: ts.Node): ts.Node | ts.Node[] => {
      const visited = ts.visitEachChild(node, visit, context);
      if (!isLoop(visited) || !keepsRound(visited)) return visited;
      const { loop, vars } = separateRounds(visited);
      for (const name of vars) context.hoistVariableDeclaration(f.createIdentifier(name));
      return loop;
    };
    return (file) => ts.visitEachChild(file, visit, context);
  };
}

import type ts from "typescript";
import type { TypeScript } from "./types";

// The phone's engine gives a script that is evaluated as text one scope per function, not one per round of a loop:
// functions made in a loop would all see the last round. A loop with such functions therefore runs each round in a
// function of its own:
//
//   for (const row of rows) { if (!row) break; list.push(() => row); }
//   for (const row of rows) { const exit = ((row) => { if (!row) return 1; list.push(() => row); })(row); if (exit === 1) break; }

type Loop = ts.IterationStatement;

export function closuresInLoops(ts: TypeScript): ts.TransformerFactory<ts.SourceFile> {
  const isLoop = (node: ts.Node): node is Loop => ts.isIterationStatement(node, false);

  const isAssignment = (kind: ts.SyntaxKind) =>
    kind >= ts.SyntaxKind.FirstAssignment && kind <= ts.SyntaxKind.LastAssignment;

  /** Whether a node below passes, functions that it holds left out. */
  const some = (node: ts.Node, test: (node: ts.Node) => boolean): boolean =>
    Boolean(ts.forEachChild(node, (child) => test(child) || (!ts.isFunctionLike(child) && some(child, test))));

  const boundNames = (name: ts.BindingName): string[] =>
    ts.isIdentifier(name)
      ? [name.text]
      : name.elements.flatMap((element) => (ts.isOmittedExpression(element) ? [] : boundNames(element.name)));

  const isVar = (list: ts.VariableDeclarationList) => !(list.flags & ts.NodeFlags.BlockScoped);
  const namesOf = (list: ts.VariableDeclarationList) => list.declarations.flatMap(({ name }) => boundNames(name));

  function headNames(loop: Loop): string[] {
    const head =
      ts.isForStatement(loop) || ts.isForOfStatement(loop) || ts.isForInStatement(loop) ? loop.initializer : undefined;
    return head && ts.isVariableDeclarationList(head) && !isVar(head) ? namesOf(head) : [];
  }

  /** What each round has anew. */
  function roundNames(loop: Loop): Set<string> {
    const names = new Set(headNames(loop));
    const collect = (node: ts.Node): void => {
      if (ts.isVariableDeclarationList(node) && !isVar(node)) namesOf(node).forEach((name) => names.add(name));
      if ((ts.isFunctionDeclaration(node) || ts.isClassDeclaration(node)) && node.name) names.add(node.name.text);
      if (!ts.isFunctionLike(node)) ts.forEachChild(node, collect);
    };
    collect(loop.statement);
    return names;
  }

  function keepsRound(loop: Loop): boolean {
    const names = roundNames(loop);
    const mentions = (node: ts.Node): boolean =>
      (ts.isIdentifier(node) && names.has(node.text)) || Boolean(ts.forEachChild(node, mentions));
    const hasFunction = (node: ts.Node): boolean =>
      ts.isFunctionLike(node) || ts.isPropertyDeclaration(node)
        ? Boolean(ts.forEachChild(node, mentions))
        : Boolean(ts.forEachChild(node, hasFunction));
    return names.size > 0 && hasFunction(loop.statement);
  }

  return (context) => {
    const { factory: f } = context;

    /** A binding pattern as the target of an assignment. */
    function target(name: ts.BindingName): ts.Expression {
      if (ts.isIdentifier(name)) return name;
      if (ts.isArrayBindingPattern(name)) {
        return f.createArrayLiteralExpression(
          name.elements.map((element) => {
            if (ts.isOmittedExpression(element)) return element;
            return element.dotDotDotToken ? f.createSpreadElement(target(element.name)) : withDefault(element);
          }),
        );
      }
      return f.createObjectLiteralExpression(
        name.elements.map((element) =>
          element.dotDotDotToken
            ? f.createSpreadAssignment(target(element.name))
            : f.createPropertyAssignment(element.propertyName ?? (element.name as ts.Identifier), withDefault(element)),
        ),
      );
    }
    const withDefault = ({ name, initializer }: ts.BindingElement) =>
      initializer ? f.createAssignment(target(name), initializer) : target(name);

    /** One round as the body of a function, with the ways out of the loop as its results. */
    function createRound(loop: Loop) {
      const exits: ts.Statement[] = [];
      const vars = new Set<string>();
      let returns = false;

      const assignments = (list: ts.VariableDeclarationList): ts.Expression | undefined => {
        namesOf(list).forEach((name) => vars.add(name));
        const assigned = list.declarations.flatMap(({ name, initializer }) =>
          initializer ? [f.createAssignment(target(name), ts.visitNode(initializer, visit) as ts.Expression)] : [],
        );
        const [first, ...others] = assigned;
        return first && others.reduce<ts.Expression>((left, right) => f.createComma(left, right), first);
      };

      /** What `break` and `continue` without a label belong to, and the labels inside the round. */
      let [ownBreak, ownContinue] = [true, true];
      const ownLabels = new Set<string>();
      const inside = (node: ts.Node): ts.Node => {
        const before = [ownBreak, ownContinue] as const;
        ownBreak = false;
        if (isLoop(node)) ownContinue = false;
        const visited = ts.visitEachChild(node, visit, context);
        [ownBreak, ownContinue] = before;
        return visited;
      };

      function visit(node: ts.Node): ts.Node | undefined {
        if (ts.isFunctionLike(node) || ts.isClassStaticBlockDeclaration(node)) return node;
        if (ts.isReturnStatement(node)) {
          returns = true;
          const value = ts.visitNode(node.expression, visit) as ts.Expression | undefined;
          return f.createReturnStatement(f.createArrayLiteralExpression(value ? [value] : []));
        }
        if (ts.isBreakOrContinueStatement(node)) {
          const isContinue = ts.isContinueStatement(node);
          const leavesRound = node.label ? !ownLabels.has(node.label.text) : isContinue ? ownContinue : ownBreak;
          if (!leavesRound) return node;
          if (isContinue && !node.label) return f.createReturnStatement();
          return f.createReturnStatement(f.createNumericLiteral(exits.push(node)));
        }
        if (ts.isVariableStatement(node) && isVar(node.declarationList)) {
          const assigned = assignments(node.declarationList);
          return assigned ? f.createExpressionStatement(assigned) : f.createEmptyStatement();
        }
        if (ts.isVariableDeclarationList(node) && isVar(node)) {
          // The head of a loop: in "for (var x of xs)" the name stands alone.
          const [only] = node.declarations;
          return assignments(node) ?? (only && target(only.name));
        }
        if (ts.isLabeledStatement(node)) ownLabels.add(node.label.text);
        return isLoop(node) || ts.isSwitchStatement(node) ? inside(node) : ts.visitEachChild(node, visit, context);
      }

      const body = ts.visitNode(loop.statement, visit) as ts.Statement;
      return { statements: ts.isBlock(body) ? [...body.statements] : [body], exits, vars, returns };
    }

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

    /** In a loop that counts, a round may move the counter. */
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

    /** Inner loops first: the ways out that they pass on are then rewritten like any other. */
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

import type ts from "typescript";
import type { Loop, LoopNames } from "./loopNames";
import type { TypeScript } from "./types";

type Round = {
  statements: ts.Statement[];
  /**
   * Every `break` of the loop, and every jump to a label outside the round. The round's function returns the jump's
   * place in this list, counted from 1.
   */
  exits: ts.Statement[];
  /** The names that the round declares with `var`, which exist outside the round, too. */
  vars: Set<string>;
  /** Whether the round contains a `return`. Its function then returns that value in a list. */
  returns: boolean;
};

/** Writes the body of a loop as the body of a function that runs one round. */
export function createRounds(
  ts: TypeScript,
  context: ts.TransformationContext,
  { isLoop, isVar, namesOf }: LoopNames,
): (loop: Loop) => Round {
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

  return (loop) => {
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

    /** Whether a `break` or `continue` without a label belongs to this loop, and the labels inside the round. */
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
  };
}

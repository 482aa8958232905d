import { guardedGlobals, isClosedMember } from "@ostrel/loom-ui";
import type ts from "typescript";
import type { TypeScript } from "./types";

// What a skin's source doesn't tell is checked while the skin runs:
//
//   value[name] = { ...rest };   Object.keys(value);
//   __skin.own(value)[__skin.key(name)] = { ...__skin.plain(rest) };   __skin.Object.keys(value);

/** No skin can name it: the compiler refuses names that begin so. */
const GUARDS = "__skin";

export function guardMembers(ts: TypeScript): ts.TransformerFactory<ts.SourceFile> {
  const isAssignment = (node: ts.Node): node is ts.BinaryExpression =>
    ts.isBinaryExpression(node) &&
    node.operatorToken.kind >= ts.SyntaxKind.FirstAssignment &&
    node.operatorToken.kind <= ts.SyntaxKind.LastAssignment;

  const changesOperand = (node: ts.Node): node is ts.PrefixUnaryExpression | ts.PostfixUnaryExpression =>
    (ts.isPrefixUnaryExpression(node) || ts.isPostfixUnaryExpression(node)) &&
    (node.operator === ts.SyntaxKind.PlusPlusToken || node.operator === ts.SyntaxKind.MinusMinusToken);

  const isKnownKey = (key: ts.Expression): boolean =>
    ts.isNumericLiteral(key) || (ts.isStringLiteralLike(key) && !isClosedMember(key.text));

  const isFunction = (node: ts.Node | undefined): boolean =>
    node !== undefined && (ts.isFunctionDeclaration(node) || ts.isFunctionExpression(node) || ts.isArrowFunction(node));

  /** `Card.Title = Title`, where the file itself has made `Card`, and nothing else can take its place. */
  function isPartOfOwn({ expression: owner, parent }: ts.PropertyAccessExpression): boolean {
    const file = parent?.parent?.parent;
    if (!file || !ts.isSourceFile(file) || !ts.isIdentifier(owner)) return false;
    return file.statements.some((statement) =>
      ts.isVariableStatement(statement)
        ? Boolean(statement.declarationList.flags & ts.NodeFlags.Const) &&
          statement.declarationList.declarations.some(
            ({ name, initializer }) => ts.isIdentifier(name) && name.text === owner.text && isFunction(initializer),
          )
        : ts.isFunctionDeclaration(statement) && statement.name?.text === owner.text,
    );
  }

  /** Refs are written all the time, and these names mean nothing to anyone else. */
  const isHarmless = (target: ts.Expression): boolean =>
    ts.isPropertyAccessExpression(target) &&
    (ts.isPrivateIdentifier(target.name) || /^(current|displayName)$/.test(target.name.text) || isPartOfOwn(target));

  /** Whether an identifier only names something: a member, an attribute, a label. */
  const isName = (node: ts.Identifier): boolean => {
    const { name, propertyName, label } = (node.parent ?? {}) as unknown as Record<string, unknown>;
    return name === node || propertyName === node || label === node;
  };

  return (context) => {
    const { factory: f } = context;
    const guard = (name: string) => f.createPropertyAccessExpression(f.createIdentifier(GUARDS), name);
    const call = (name: string, value: ts.Expression) => f.createCallExpression(guard(name), undefined, [value]);
    const visitAll = <Node extends ts.Node>(node: Node): Node => ts.visitEachChild(node, visit, context);
    const expression = (node: ts.Expression) => ts.visitNode(node, visit) as ts.Expression;
    const keyOf = (key: ts.Expression) => (isKnownKey(key) ? key : call("key", expression(key)));

    /** The left side of an assignment, which may be a pattern that writes to several places. */
    function target(node: ts.Expression): ts.Expression {
      if (ts.isPropertyAccessExpression(node) || ts.isElementAccessExpression(node)) {
        // What is written to `super` lands on `this`.
        const isSuper = node.expression.kind === ts.SyntaxKind.SuperKeyword;
        const inner = isSuper ? f.createThis() : expression(node.expression);
        const owner = isHarmless(node) ? inner : call("own", inner);
        return ts.isPropertyAccessExpression(node)
          ? f.updatePropertyAccessExpression(node, owner, node.name)
          : f.updateElementAccessExpression(node, owner, keyOf(node.argumentExpression));
      }
      if (ts.isBinaryExpression(node)) {
        return f.updateBinaryExpression(node, target(node.left), node.operatorToken, expression(node.right));
      }
      if (ts.isArrayLiteralExpression(node)) return f.updateArrayLiteralExpression(node, node.elements.map(target));
      const isAround =
        ts.isParenthesizedExpression(node) ||
        ts.isSpreadElement(node) ||
        ts.isNonNullExpression(node) ||
        ts.isAssertionExpression(node) ||
        ts.isSatisfiesExpression(node);
      if (isAround)
        return ts.visitEachChild(node, (part) => (part === node.expression ? target(node.expression) : part), context);
      if (!ts.isObjectLiteralExpression(node)) return expression(node);
      return f.updateObjectLiteralExpression(
        node,
        node.properties.map((property) => {
          if (ts.isPropertyAssignment(property)) {
            const name = ts.visitNode(property.name, visit) as ts.PropertyName;
            return f.updatePropertyAssignment(property, name, target(property.initializer));
          }
          if (ts.isSpreadAssignment(property)) return f.updateSpreadAssignment(property, target(property.expression));
          return visitAll(property);
        }),
      );
    }

    /** A constructor can return another object than its own, which then gets the members of the classes below. */
    function guardClass(node: ts.ClassLikeDeclaration): ts.Node {
      const { modifiers, name, typeParameters, heritageClauses } = node;
      if (!heritageClauses?.some(({ token }) => token === ts.SyntaxKind.ExtendsKeyword)) return node;
      const own = f.createUniquePrivateName("#own");
      const check = f.createPropertyDeclaration(undefined, own, undefined, undefined, call("own", f.createThis()));
      const members = [check, ...node.members];
      return ts.isClassDeclaration(node)
        ? f.updateClassDeclaration(
            node,
            modifiers,
            name ?? f.createUniqueName("Own"),
            typeParameters,
            heritageClauses,
            members,
          )
        : f.updateClassExpression(node, modifiers, name, typeParameters, heritageClauses, members);
    }

    function visit(node: ts.Node): ts.Node {
      // Types go away; only what a class extends runs.
      if (ts.isClassLike(node)) return guardClass(visitAll(node));
      if (ts.isTypeNode(node) && !ts.isExpressionWithTypeArguments(node)) return node;
      if (ts.isImportDeclaration(node) || ts.isExportDeclaration(node) || ts.isInterfaceDeclaration(node)) return node;
      if (isAssignment(node)) {
        return f.updateBinaryExpression(node, target(node.left), node.operatorToken, expression(node.right));
      }
      if (changesOperand(node)) {
        const operand = target(node.operand) as ts.LeftHandSideExpression;
        return ts.isPrefixUnaryExpression(node)
          ? f.updatePrefixUnaryExpression(node, operand)
          : f.updatePostfixUnaryExpression(node, operand);
      }
      if (ts.isDeleteExpression(node)) {
        return f.updateDeleteExpression(node, target(node.expression) as ts.UnaryExpression);
      }
      if ((ts.isForOfStatement(node) || ts.isForInStatement(node)) && ts.isExpression(node.initializer)) {
        const written = target(node.initializer);
        const looped = visitAll(node);
        return ts.isForOfStatement(looped)
          ? f.updateForOfStatement(looped, looped.awaitModifier, written, looped.expression, looped.statement)
          : f.updateForInStatement(looped, written, looped.expression, looped.statement);
      }
      if (ts.isElementAccessExpression(node)) {
        return f.updateElementAccessExpression(node, expression(node.expression), keyOf(node.argumentExpression));
      }
      if (ts.isComputedPropertyName(node)) return f.updateComputedPropertyName(node, keyOf(node.expression));
      if (ts.isSpreadAssignment(node))
        return f.updateSpreadAssignment(node, call("plain", expression(node.expression)));
      if (ts.isShorthandPropertyAssignment(node)) {
        return guardedGlobals.includes(node.name.text)
          ? f.createPropertyAssignment(node.name, guard(node.name.text))
          : node;
      }
      if (ts.isPropertyAssignment(node)) {
        const name = ts.isComputedPropertyName(node.name) ? (visit(node.name) as ts.PropertyName) : node.name;
        return f.updatePropertyAssignment(node, name, expression(node.initializer));
      }
      if (ts.isIdentifier(node) && guardedGlobals.includes(node.text) && !isName(node)) return guard(node.text);
      return visitAll(node);
    }
    return (file) => visitAll(file);
  };
}

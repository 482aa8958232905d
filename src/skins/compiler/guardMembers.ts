/*
 * Rewrites a skin's syntax tree so that writes to members, computed keys, object spreads and
 * certain globals go through the functions of a runtime object. `visit` handles code that is
 * evaluated, and hands whatever gets written to `target`. `target` goes down through patterns to
 * the single places, and returns to `visit` for the parts that are only read. Subclasses also get
 * a check of `this`. The decisions rest on syntax alone, without types.
 */
import { guardedGlobals, isClosedMember } from "@ostrel/loom-ui";
import type ts from "typescript";
import type { TypeScript } from "./types";

// What can't be known from a skin's source is checked while the skin runs. The first line becomes the second:
//
//   value[name] = { ...rest };   Object.keys(value);
//   __skin.own(value)[__skin.key(name)] = { ...__skin.plain(rest) };   __skin.Object.keys(value);

/** No skin can use this name: the compiler refuses names that begin with "__". */
const GUARDS = "__skin";

export function guardMembers(ts: TypeScript): ts.TransformerFactory<ts.SourceFile> {
  // The assignment operators are one unbroken range of kinds, so this covers `=`, `+=` and `??=`
  // alike.
  const isAssignment = (node: ts.Node): node is ts.BinaryExpression =>
    ts.isBinaryExpression(node) &&
    node.operatorToken.kind >= ts.SyntaxKind.FirstAssignment &&
    node.operatorToken.kind <= ts.SyntaxKind.LastAssignment;

  // Other unary operators, such as `-` and `!`, only read their operand.
  const changesOperand = (node: ts.Node): node is ts.PrefixUnaryExpression | ts.PostfixUnaryExpression =>
    (ts.isPrefixUnaryExpression(node) || ts.isPostfixUnaryExpression(node)) &&
    (node.operator === ts.SyntaxKind.PlusPlusToken || node.operator === ts.SyntaxKind.MinusMinusToken);

  // `list[0]` keeps its key, while `list[i]` becomes `list[__skin.key(i)]`. A literal that names a
  // closed member isn't known in this sense, so it goes through the guard as well.
  const isKnownKey = (key: ts.Expression): boolean =>
    ts.isNumericLiteral(key) || (ts.isStringLiteralLike(key) && !isClosedMember(key.text));

  const isFunction = (node: ts.Node | undefined): boolean =>
    node !== undefined && (ts.isFunctionDeclaration(node) || ts.isFunctionExpression(node) || ts.isArrowFunction(node));

  /** True for `Card.Title = Title` if this file declares `Card` as a function that can't be replaced. */
  function isPartOfOwn({ expression: owner, parent }: ts.PropertyAccessExpression): boolean {
    // From `Card.Title` the parents are the assignment, its statement and the file. Inside a
    // function the third parent is a block, so the write gets its guard.
    const file = parent?.parent?.parent;
    if (!file || !ts.isSourceFile(file) || !ts.isIdentifier(owner)) return false;
    // A `let Card = ...` doesn't count, because the variable could hold a foreign object by the
    // time of the write.
    return file.statements.some((statement) =>
      ts.isVariableStatement(statement)
        ? Boolean(statement.declarationList.flags & ts.NodeFlags.Const) &&
          statement.declarationList.declarations.some(
            ({ name, initializer }) => ts.isIdentifier(name) && name.text === owner.text && isFunction(initializer),
          )
        : ts.isFunctionDeclaration(statement) && statement.name?.text === owner.text,
    );
  }

  /**
   * These writes need no guard: skins write to refs all the time, and the app reads neither name on objects that it
   * shares.
   */
  const isHarmless = (target: ts.Expression): boolean =>
    ts.isPropertyAccessExpression(target) &&
    (ts.isPrivateIdentifier(target.name) || /^(current|displayName)$/.test(target.name.text) || isPartOfOwn(target));

  /** Whether an identifier only names something: a member, an attribute, a label. */
  const isName = (node: ts.Identifier): boolean => {
    // In `view.Object` the identifier is the `name` of its parent and stays. In `Object.keys` it
    // is the parent's `expression`, so it counts as a use of the global. A node without a parent
    // names nothing.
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

    /** Guards the left side of an assignment, which may be a pattern that writes to several places. */
    function target(node: ts.Expression): ts.Expression {
      if (ts.isPropertyAccessExpression(node) || ts.isElementAccessExpression(node)) {
        // A write to `super` changes `this`.
        const isSuper = node.expression.kind === ts.SyntaxKind.SuperKeyword;
        // `super.x = 1` becomes `__skin.own(this).x = 1`. `super` can't be passed to a function,
        // so `this` has to take its place.
        const inner = isSuper ? f.createThis() : expression(node.expression);
        const owner = isHarmless(node) ? inner : call("own", inner);
        return ts.isPropertyAccessExpression(node)
          ? f.updatePropertyAccessExpression(node, owner, node.name)
          : f.updateElementAccessExpression(node, owner, keyOf(node.argumentExpression));
      }
      if (ts.isBinaryExpression(node)) {
        // A default within a pattern: in `[a.b = c] = list`, `a.b` is written and `c` is only
        // read.
        return f.updateBinaryExpression(node, target(node.left), node.operatorToken, expression(node.right));
      }
      // In `[a.b, ...c.d] = list` each element is a place of its own, so both owners get a guard.
      if (ts.isArrayLiteralExpression(node)) return f.updateArrayLiteralExpression(node, node.elements.map(target));
      const isAround =
        ts.isParenthesizedExpression(node) ||
        ts.isSpreadElement(node) ||
        ts.isNonNullExpression(node) ||
        ts.isAssertionExpression(node) ||
        ts.isSatisfiesExpression(node);
      // Only the wrapped expression is written to. In `(a.b as T) = 1` the type stays as it is.
      if (isAround)
        return ts.visitEachChild(node, (part) => (part === node.expression ? target(node.expression) : part), context);
      // A plain variable ends here. Writing to it changes no object, so it needs no owner check.
      if (!ts.isObjectLiteralExpression(node)) return expression(node);
      return f.updateObjectLiteralExpression(
        node,
        node.properties.map((property) => {
          if (ts.isPropertyAssignment(property)) {
            // A plain name stays, because `isName` holds for it. A computed name gets its key
            // guarded.
            const name = ts.visitNode(property.name, visit) as ts.PropertyName;
            return f.updatePropertyAssignment(property, name, target(property.initializer));
          }
          // In `({ ...a.rest } = value)` the spread receives a value, so it is a place to write to
          // and mustn't go through `plain`.
          if (ts.isSpreadAssignment(property)) return f.updateSpreadAssignment(property, target(property.expression));
          return visitAll(property);
        }),
      );
    }

    /**
     * A parent class can return a foreign object from its constructor, which would then get the members of the
     * subclass. So the subclass checks `this` before it adds its members.
     */
    function guardClass(node: ts.ClassLikeDeclaration): ts.Node {
      const { modifiers, name, typeParameters, heritageClauses } = node;
      // Without a parent class, `this` is a new object of the class itself. `implements` alone
      // doesn't count, as it has no effect at run time.
      if (!heritageClauses?.some(({ token }) => token === ts.SyntaxKind.ExtendsKeyword)) return node;
      // The unique private name can't clash with the skin's own members, and the skin has no way
      // to refer to it.
      const own = f.createUniquePrivateName("#own");
      const check = f.createPropertyDeclaration(undefined, own, undefined, undefined, call("own", f.createThis()));
      // Fields are set in their written order once `super()` has returned, so the check has to
      // come first. In `class B extends A { x = 1 }`, `own` sees `this` before `x` is added.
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
      // Types don't run, so they need no guards. Only the expression behind `extends` runs.
      if (ts.isClassLike(node)) return guardClass(visitAll(node));
      if (ts.isTypeNode(node) && !ts.isExpressionWithTypeArguments(node)) return node;
      // Names in imports and exports must remain identifiers: `__skin.Object` between their braces
      // would be a syntax error.
      if (ts.isImportDeclaration(node) || ts.isExportDeclaration(node) || ts.isInterfaceDeclaration(node)) return node;
      if (isAssignment(node)) {
        return f.updateBinaryExpression(node, target(node.left), node.operatorToken, expression(node.right));
      }
      // `value.count++` becomes `__skin.own(value).count++`, so the owner is still evaluated only
      // once.
      if (changesOperand(node)) {
        const operand = target(node.operand) as ts.LeftHandSideExpression;
        return ts.isPrefixUnaryExpression(node)
          ? f.updatePrefixUnaryExpression(node, operand)
          : f.updatePostfixUnaryExpression(node, operand);
      }
      if (ts.isDeleteExpression(node)) {
        // Deleting a member changes its owner just as an assignment does.
        return f.updateDeleteExpression(node, target(node.expression) as ts.UnaryExpression);
      }
      // `for (value.x of list)` writes to `value.x` in each round. A head with `const`, `let` or
      // `var` is no expression and takes the general path below.
      if ((ts.isForOfStatement(node) || ts.isForInStatement(node)) && ts.isExpression(node.initializer)) {
        // Made from the untouched node. `visitAll` treats the head as something that is read, so
        // its version of the head is replaced by this one.
        const written = target(node.initializer);
        const looped = visitAll(node);
        return ts.isForOfStatement(looped)
          ? f.updateForOfStatement(looped, looped.awaitModifier, written, looped.expression, looped.statement)
          : f.updateForInStatement(looped, written, looped.expression, looped.statement);
      }
      if (ts.isElementAccessExpression(node)) {
        // A read guards only the key: `value[name]` becomes `value[__skin.key(name)]`, and the
        // owner needs no check.
        return f.updateElementAccessExpression(node, expression(node.expression), keyOf(node.argumentExpression));
      }
      if (ts.isComputedPropertyName(node)) return f.updateComputedPropertyName(node, keyOf(node.expression));
      if (ts.isSpreadAssignment(node))
        return f.updateSpreadAssignment(node, call("plain", expression(node.expression)));
      // `{ Object }` has to become `{ Object: __skin.Object }`, since a shorthand can't hold a
      // member access.
      if (ts.isShorthandPropertyAssignment(node)) {
        return guardedGlobals.includes(node.name.text)
          ? f.createPropertyAssignment(node.name, guard(node.name.text))
          : node;
      }
      // A plain name isn't visited, so `{ Object: 1 }` keeps its key and only the value is
      // rewritten.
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

import { guardedGlobals, guards, isClosedMember, objectCapabilities } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import { closedFinding, type RuleInput } from "./rule";

/** The globals that skins may use. Of `guardedGlobals` they get a guarded copy. */
const openGlobals = new Set([
  ..."undefined NaN Infinity Array String Number Boolean BigInt Date Map Set WeakMap WeakSet Promise RegExp".split(" "),
  ..."Error TypeError RangeError parseInt parseFloat isNaN isFinite encodeURIComponent decodeURIComponent".split(" "),
  ...guardedGlobals,
  "__DEV__",
  // `checkModule` checks what a skin requires.
  "require",
]);

/**
 * Names that a skin may not declare. In namespaces, enums and modules, a declaration becomes a member of an object, and
 * could replace one of these, which every object has.
 */
const INHERITED = /^(constructor|prototype|caller|callee|arguments|__.+)$/;

/**
 * Refuses every global that the host doesn't open to skins, and every member that leads from a value to the JavaScript
 * engine.
 */
export function closedNames({ ts, files, diagnostics, program }: RuleInput): void {
  const checker = program.getTypeChecker();
  const report = (node: ts.Node, name: string) => diagnostics.push(closedFinding(node, name));
  const [first] = files;
  const globals = new Set(first && checker.getSymbolsInScope(first, ts.SymbolFlags.Value).map(({ name }) => name));

  const isOwn = (node: ts.Identifier): boolean => {
    const symbol = ts.isShorthandPropertyAssignment(node.parent)
      ? checker.getShorthandAssignmentValueSymbol(node.parent)
      : checker.getSymbolAtLocation(node);
    // The type check reports names that nobody declares.
    return !symbol?.declarations?.length
      ? !globals.has(node.text)
      : symbol.declarations.some((one) => one.getSourceFile().fileName.startsWith(PROJECT_FOLDER));
  };

  const isPackageImport = (node: ts.Identifier): boolean => {
    const [declaration] = checker.getSymbolAtLocation(node)?.declarations ?? [];
    const from = declaration && ts.isImportSpecifier(declaration) && declaration.parent.parent.parent.moduleSpecifier;
    return Boolean(from && ts.isStringLiteral(from) && !from.text.startsWith("."));
  };

  /** Skins may use only some members of shared objects, such as `Object.keys` and `Animated.View`. */
  const isOpenPart = (owner: ts.Identifier, member: string): boolean => {
    const { text } = owner;
    if (guardedGlobals.includes(text)) return member in (guards[text as keyof typeof guards] as object);
    const isListed = Object.hasOwn(objectCapabilities, text) && isPackageImport(owner);
    return !isListed || objectCapabilities[text]!.includes(member);
  };

  const checkGlobal = (node: ts.Identifier): void => {
    const { text, parent } = node;
    if (ts.isPropertyAccessExpression(parent) && parent.expression === node && !isOpenPart(node, parent.name.text)) {
      report(parent, `${text}.${parent.name.text}`);
    }
    const isReserved = text.startsWith("__") && text !== "__DEV__";
    if (isReserved || (!openGlobals.has(text) && globals.has(text) && !isOwn(node))) report(node, text);
  };

  /** The text that an expression gives, if it is clear without running the skin. */
  function textOf(node: ts.Expression): string | undefined {
    if (ts.isStringLiteralLike(node)) return node.text;
    if (ts.isParenthesizedExpression(node) || ts.isAsExpression(node)) return textOf(node.expression);
    if (ts.isTemplateExpression(node)) {
      const parts = node.templateSpans.map(({ expression, literal }) => [textOf(expression), literal.text]).flat();
      return parts.includes(undefined) ? undefined : node.head.text + parts.join("");
    }
    if (!ts.isBinaryExpression(node) || node.operatorToken.kind !== ts.SyntaxKind.PlusToken) return undefined;
    const [left, right] = [textOf(node.left), textOf(node.right)];
    return left === undefined || right === undefined ? undefined : left + right;
  }

  const checkMember = (node: ts.Node, name: string | undefined): void => {
    if (name !== undefined && isClosedMember(name)) report(node, name);
  };

  const isDerived = ({ heritageClauses }: ts.ClassLikeDeclaration): boolean =>
    Boolean(heritageClauses?.some(({ token }) => token === ts.SyntaxKind.ExtendsKeyword));

  const isDeclared = (node: ts.Node): boolean =>
    ts.canHaveModifiers(node) &&
    !ts.isPropertyDeclaration(node) &&
    Boolean(ts.getModifiers(node)?.some(({ kind }) => kind === ts.SyntaxKind.DeclareKeyword));

  const visit = (node: ts.Node): void => {
    if (ts.isTypeNode(node) && !ts.isExpressionWithTypeArguments(node)) return;
    if (ts.isInterfaceDeclaration(node) || ts.isTypeAliasDeclaration(node)) return;
    // `declare` creates nothing, so the engine would use its own global of that name.
    if (isDeclared(node)) return void report(node, "declare");
    // A decorator could replace a class by another object, which would then get the class's members.
    if (ts.isDecorator(node)) report(node, "@");
    // These parameters are written to `this`. In a subclass, that can be any object that the parent class returns.
    if (
      ts.isParameterPropertyDeclaration(node, node.parent) &&
      isDerived(node.parent.parent as ts.ClassLikeDeclaration)
    ) {
      report(node, node.getText());
    }
    if (ts.isElementAccessExpression(node)) checkMember(node, textOf(node.argumentExpression));
    if (ts.isComputedPropertyName(node)) checkMember(node, textOf(node.expression));
    if (ts.isPropertyAssignment(node) && node.name.getText() === "uri") {
      const [, address] = /^["'`](https?:[^"'`$]*)/i.exec(node.initializer.getText()) ?? [];
      if (address) report(node.initializer, address);
    }
    if (ts.isIdentifier(node) || ts.isStringLiteral(node)) checkName(node);
    ts.forEachChild(node, visit);
  };

  /** Checks a name as what it is: a member, a declaration of the skin, or a global. */
  function checkName(node: ts.Identifier | ts.StringLiteral): void {
    const { parent } = node;
    const { name, propertyName } = parent as unknown as Record<string, unknown>;
    const isMember =
      (ts.isPropertyAccessExpression(parent) && name === node) ||
      ts.isShorthandPropertyAssignment(parent) ||
      (ts.isBindingElement(parent) && ts.isObjectBindingPattern(parent.parent) && (propertyName ?? name) === node) ||
      ((ts.isPropertyAssignment(parent) || ts.isClassElement(parent) || ts.isJsxAttribute(parent)) && name === node);
    const declares = (name === node || propertyName === node) && !isMember;
    if (isMember) checkMember(node, node.text);
    else if (declares && INHERITED.test(node.text)) report(node, node.text);
    if (ts.isStringLiteral(node)) return;
    const isImport = ts.isImportSpecifier(parent) || ts.isExportSpecifier(parent) || ts.isImportClause(parent);
    const isLabel = ts.isLabeledStatement(parent) || ts.isBreakOrContinueStatement(parent);
    if (name !== node && propertyName !== node && !isImport && !isLabel) return checkGlobal(node);
    if (ts.isShorthandPropertyAssignment(parent)) return checkGlobal(node);
    if (declares && !ts.isEnumMember(parent) && guardedGlobals.includes(node.text)) report(node, node.text);
  }

  files.forEach(visit);
}

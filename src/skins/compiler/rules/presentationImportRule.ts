/*
 * Compares what project files import or re-export from packages with the table
 * `projectModuleCapabilities`. Each file is walked in full, and import and export declarations go
 * to a check of their own. A package or a form of import that isn't open is reported on the whole
 * declaration, a closed name on its own element. Relative paths and type-only declarations are
 * passed over.
 */
import { projectModuleCapabilities } from "@ostrel/loom-ui";
import type ts from "typescript";
import { closedFinding, type RuleInput } from "./rule";

/** Refuses imports that aren't open to skins. */
export function presentationImportRule({ ts, program, files, diagnostics }: RuleInput): void {
  const checker = program.getTypeChecker();
  const report = (node: ts.Node, name?: string) => diagnostics.push(closedFinding(node, name));

  const packageOf = ({ moduleSpecifier }: ts.ImportDeclaration | ts.ExportDeclaration): string | undefined =>
    moduleSpecifier && ts.isStringLiteral(moduleSpecifier) && !moduleSpecifier.text.startsWith(".")
      ? moduleSpecifier.text
      : undefined;
  // The first test also guards the lookup after it: a package that isn't listed has no open names.
  const has = (module: string, name: string): boolean =>
    Object.hasOwn(projectModuleCapabilities, module) && Object.hasOwn(projectModuleCapabilities[module]!, name);
  /** Types don't exist in the running skin, even those imported without the word `type`. */
  const isValue = ({ isTypeOnly, name }: ts.ImportSpecifier | ts.ExportSpecifier): boolean => {
    // An alias is followed to its target, so an interface imported without `type` isn't a value. A
    // name without a symbol counts as one.
    const symbol = isTypeOnly ? undefined : checker.getSymbolAtLocation(name);
    const isAlias = symbol && symbol.flags & ts.SymbolFlags.Alias;
    return !isTypeOnly && Boolean(!isAlias || checker.getAliasedSymbol(symbol).flags & ts.SymbolFlags.Value);
  };
  // The table is asked for the name inside the package: `{ a as b }` is looked up and reported as
  // `a`.
  const checkElements = (module: string, elements: readonly (ts.ImportSpecifier | ts.ExportSpecifier)[]) =>
    elements
      .filter((element) => !has(module, (element.propertyName ?? element.name).text) && isValue(element))
      .forEach((element) => report(element, (element.propertyName ?? element.name).text));

  const checkImport = (node: ts.ImportDeclaration): void => {
    const { importClause: clause } = node;
    const module = packageOf(node);
    if (module === undefined || clause?.isTypeOnly) return;
    const bindings = clause?.namedBindings;
    // An import without a clause, such as `import "a"`, is never open. A namespace import doesn't
    // show which names are used, so only "react" may have one.
    const isOpen =
      clause &&
      Object.hasOwn(projectModuleCapabilities, module) &&
      (!clause.name || has(module, "default")) &&
      (!bindings || ts.isNamedImports(bindings) || module === "react");
    if (!isOpen) report(node);
    if (bindings && ts.isNamedImports(bindings)) checkElements(module, bindings.elements);
  };

  const checkExport = (node: ts.ExportDeclaration): void => {
    const module = packageOf(node);
    if (module === undefined || node.isTypeOnly) return;
    // `export *` names no single members that could be checked, so it is reported even for a
    // listed package.
    if (node.exportClause && ts.isNamedExports(node.exportClause)) checkElements(module, node.exportClause.elements);
    else report(node);
  };

  const visit = (node: ts.Node): void => {
    // `import a = require("b")` is reported whatever it loads, including a relative path.
    if (ts.isImportDeclaration(node)) checkImport(node);
    else if (ts.isExportDeclaration(node)) checkExport(node);
    else if (ts.isImportEqualsDeclaration(node) && !node.isTypeOnly) report(node);
    ts.forEachChild(node, visit);
  };
  files.forEach(visit);
}

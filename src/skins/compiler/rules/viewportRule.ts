/*
 * Looks through the top-level imports and exports of each file for ways to get the window's size
 * from react-native, and adds a finding for each. Named specifiers are judged one by one, while
 * forms that take in the module as a whole are refused as statements. Type-only forms pass,
 * because they bring in no value.
 */
import type ts from "typescript";
import { finding } from "../report";
import type { RuleInput } from "./rule";

const MESSAGE =
  "展示工程须使用宿主提供的视口或 onLayout 容器尺寸；react-native 只允许具名值导入，不能导入或重导出 Dimensions、useWindowDimensions。";

/**
 * In `Dimensions as D`, `propertyName` holds `Dimensions` and `name` holds `D`, so renaming
 * doesn't hide the import.
 */
const isWindowSize = ({ isTypeOnly, propertyName, name }: ts.ImportSpecifier | ts.ExportSpecifier): boolean =>
  !isTypeOnly && /^(Dimensions|useWindowDimensions)$/.test((propertyName ?? name).text);

/** Refuses the window's size: the host gives the skin its size, which can be smaller than the window. */
export function viewportRule({ ts, files, diagnostics }: RuleInput): void {
  const offendersOf = (statement: ts.Statement): readonly ts.Node[] => {
    const isImport = ts.isImportDeclaration(statement);
    if (!isImport && !ts.isExportDeclaration(statement)) return [];
    const { moduleSpecifier } = statement;
    if (!moduleSpecifier || !ts.isStringLiteral(moduleSpecifier) || moduleSpecifier.text !== "react-native") return [];
    if (isImport) {
      const { importClause } = statement;
      if (!importClause || importClause.isTypeOnly) return [];
      const { name, namedBindings } = importClause;
      if (name || !namedBindings || ts.isNamespaceImport(namedBindings)) return [statement];
      return namedBindings.elements.filter(isWindowSize);
    }
    if (statement.isTypeOnly) return [];
    const { exportClause } = statement;
    // `export *` and `export * as x` would pass the refused names on without mentioning them.
    return exportClause && ts.isNamedExports(exportClause) ? exportClause.elements.filter(isWindowSize) : [statement];
  };
  for (const file of files) {
    for (const node of file.statements.flatMap(offendersOf)) diagnostics.push(finding(node, "UI_VIEWPORT", MESSAGE));
  }
}

import type ts from "typescript";
import { PROJECT_FOLDER, resolveFrom } from "../paths";
import type { TypeScript } from "../types";

/** The endings that an import may leave out. */
export const ENDINGS = ["", ".ts", ".tsx", ".json", "/index.ts", "/index.tsx"];

/** A file of the project and all files that it imports, directly or not: everything that its meaning depends on. */
export function importedFiles(ts: TypeScript, program: ts.Program, start: ts.SourceFile): Set<ts.SourceFile> {
  const files = new Set([start]);
  // The loop also reaches files that are added to the set while it runs.
  for (const file of files) {
    for (const statement of file.statements) {
      if (!ts.isImportDeclaration(statement) && !ts.isExportDeclaration(statement)) continue;
      const { moduleSpecifier } = statement;
      if (!moduleSpecifier || !ts.isStringLiteral(moduleSpecifier) || !moduleSpecifier.text.startsWith(".")) continue;
      const path = PROJECT_FOLDER + resolveFrom(file.fileName.slice(PROJECT_FOLDER.length), moduleSpecifier.text);
      const imported = ENDINGS.map((ending) => program.getSourceFile(path + ending)).find(Boolean);
      if (imported) files.add(imported);
    }
  }
  return files;
}

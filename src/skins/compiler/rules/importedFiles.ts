import type ts from "typescript";
import { PROJECT_FOLDER, resolveFrom } from "../paths";
import type { TypeScript } from "../types";

/** What the names of modules leave out. */
export const ENDINGS = ["", ".ts", ".tsx", ".json", "/index.ts", "/index.tsx"];

/** A file of the project with all that it imports from it, directly or not: everything that its meaning depends on. */
export function importedFiles(ts: TypeScript, program: ts.Program, start: ts.SourceFile): Set<ts.SourceFile> {
  const files = new Set([start]);
  // A set also hands out what is added on the way.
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

/*
 * Cuts the host's type source down to the statements that some names need. The source is only
 * parsed, not type-checked, so names are matched by their text, and the kept statements come out
 * in source order with their comments.
 */
import type ts from "typescript";
import type { TypeScript } from "../types";

/** A statement with the comments above it. */
export const textOf = (statement: ts.Node): string => statement.getFullText().trim();

/** The host's declarations of the given names and of everything that they use. Without names, all declarations. */
export function describeProjectTypes(ts: TypeScript, hostSource: string, names?: string | string[]): string {
  if (names === undefined || names === "") return hostSource;
  const { statements } = ts.createSourceFile("host.ts", hostSource, ts.ScriptTarget.Latest, true);
  const nameOf = (statement: ts.Statement): string | undefined => {
    const { name } = statement as ts.Statement & { name?: ts.Node };
    return name && ts.isIdentifier(name) ? name.text : undefined;
  };
  const declared = new Map(statements.map((statement) => [nameOf(statement), statement]));
  const marked = new Set<string>();
  const mark = (name: string): void => {
    const statement = declared.get(name);
    // Names that the host doesn't declare, such as globals, end here. The check for marked names
    // also stops endless recursion when two types mention each other.
    if (!statement || marked.has(name)) return;
    marked.add(name);
    const follow = (node: ts.Node): void => {
      if (ts.isIdentifier(node)) mark(node.text);
      ts.forEachChild(node, follow);
    };
    follow(statement);
  };
  // An empty list marks nothing, so only the imports remain, unlike a call without names.
  [names].flat().forEach(mark);
  return statements
    .filter((statement) => ts.isImportDeclaration(statement) || marked.has(nameOf(statement) ?? ""))
    .map(textOf)
    .join("\n\n");
}

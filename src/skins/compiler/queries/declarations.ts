/*
 * Reads a module's exports and a statement's text, with the type checker's symbols as the way in.
 */
import type ts from "typescript";
import type { TypeScript } from "../types";

export function exportsOf(checker: ts.TypeChecker, file: ts.SourceFile | undefined): ts.Symbol[] {
  // A file without imports or exports has no module symbol, so it gives an empty list, just as an
  // absent file does.
  const module = file && checker.getSymbolAtLocation(file);
  return module ? checker.getExportsOfModule(module) : [];
}

export const isAlias = (ts: TypeScript, symbol: ts.Symbol): boolean => Boolean(symbol.flags & ts.SymbolFlags.Alias);

/** A statement with the comments above it. */
export const textOf = (statement: ts.Node): string => statement.getFullText().trim();

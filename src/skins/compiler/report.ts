/*
 * Turns nodes of a syntax tree into diagnostics that name a file by its path in the project and a
 * position as editors show it.
 */
import type { UIDiagnostic } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "./paths";

type Position = { line: number; column: number };

/** Counted from 1. */
export function positionOf(file: ts.SourceFile, offset: number): Position {
  const { line, character } = file.getLineAndCharacterOfPosition(offset);
  return { line: line + 1, column: character + 1 };
}

export const projectPath = ({ fileName }: ts.SourceFile): string =>
  fileName.startsWith(PROJECT_FOLDER) ? fileName.slice(PROJECT_FOLDER.length) : fileName;

/** A finding at the first token of a node. */
export function finding(node: ts.Node, code: string, message: string): UIDiagnostic {
  // The file is found through parent links, so the node must come from a tree that has them.
  const file = node.getSourceFile();
  return { code, message, file: projectPath(file), ...positionOf(file, node.getStart(file)) };
}

import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import type { Syntax } from "./syntax";

/** Every syntax node that one export of a project uses, directly or through other declarations of the project. */
export function reachableFrom({ ts, declarationOf }: Syntax, start: ts.Node): ts.Node[] {
  const found: ts.Node[] = [];
  const entered = new Set<ts.Node>();
  const enter = (declaration: ts.Node | undefined): void => {
    if (!declaration || entered.has(declaration)) return;
    if (!declaration.getSourceFile().fileName.startsWith(PROJECT_FOLDER)) return;
    entered.add(declaration);
    waiting.push(declaration);
  };
  const waiting: ts.Node[] = [];
  enter(start);
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (ts.isTypeNode(node)) continue;
    found.push(node);
    if (ts.isIdentifier(node)) enter(declarationOf(node));
    ts.forEachChild(node, (child) => void waiting.push(child));
  }
  return found;
}

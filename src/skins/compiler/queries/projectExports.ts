/*
 * Finds the source lines that declare a project's exports, and on request the places that these
 * use. A program is built over the project's files alone, and the checker's symbols lead from each
 * name to a top-level statement, which is then turned into a path with a line range. The mode
 * travels along in the search object and decides how far the references go. The work is split into
 * steps, with a pause before each name.
 */
import type { UIProject } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import { createProgramCache } from "../programCache";
import { projectPath } from "../report";
import { syntaxOf, type Syntax } from "../rules/syntax";
import type { Steps } from "../steps";
import type { ProjectExports, SourceLocation, TypeScript } from "../types";

/**
 * False finds only the exports, true also what they use, and "transitive" also everything that this uses in turn, with
 * the imports on the way.
 */
export type ReferenceMode = boolean | "transitive";

type Search = Pick<Syntax, "ts" | "checker" | "target"> & { isOwn: (node?: ts.Node) => boolean; mode: ReferenceMode };

/** The statement of the project that declares what a symbol stands for. */
function declarationOf(search: Search, symbol: ts.Symbol | undefined, followsAlias = true): ts.Node | undefined {
  const { ts, target, isOwn, mode } = search;
  if (!symbol) return undefined;
  // Types have no value declaration, so interfaces and type aliases usually end here without a
  // result.
  let node: ts.Node | undefined = (followsAlias ? target(symbol) : symbol)?.valueDeclaration;
  // When the target lies outside the project, the symbol's own declaration takes its place, such
  // as the import that brings a package's name in.
  if (mode === "transitive" && !isOwn(node)) node = symbol.declarations?.[0];
  if (!node || !isOwn(node)) return undefined;
  while (!ts.isSourceFile(node) && !ts.isSourceFile(node.parent)) node = node.parent;
  if (ts.isTypeAliasDeclaration(node) || ts.isInterfaceDeclaration(node)) return undefined;
  // A symbol can stand for a whole file, as in `import * as all`. Only the transitive mode accepts
  // the file as a place.
  return ts.isSourceFile(node) && mode !== "transitive" ? undefined : node;
}

/** What the names inside a node stand for. */
function symbolsIn({ ts, checker }: Search, node: ts.Node): (ts.Symbol | undefined)[] {
  const found: (ts.Symbol | undefined)[] = [];
  const visit = (inner: ts.Node): void => {
    if (ts.isIdentifier(inner)) {
      // In `{ size }` the name is both a property and a variable. Asking for the value symbol
      // leads to the variable, which is what the code uses.
      const isShorthand = ts.isShorthandPropertyAssignment(inner.parent);
      found.push(
        isShorthand ? checker.getShorthandAssignmentValueSymbol(inner.parent) : checker.getSymbolAtLocation(inner),
      );
    }
    ts.forEachChild(inner, visit);
  };
  visit(node);
  return found;
}

function collectUsed(search: Search, own: ts.Node): ts.Node[] {
  const used = symbolsIn(search, own).flatMap((symbol) => declarationOf(search, symbol) ?? []);
  // A statement also contains its own name, and a recursive function calls itself; neither counts
  // as a use.
  return used.filter((node) => node !== own && !search.ts.isImportDeclaration(node));
}

/** Collects everything that an export uses, directly or not, with each import and re-export on the way. */
function collectAll(search: Search, symbol: ts.Symbol, own: ts.Node): ts.Node[] {
  const { ts, checker } = search;
  const isAlias = ({ flags }: ts.Symbol) => Boolean(flags & ts.SymbolFlags.Alias);
  const collected = new Set<ts.Node>();
  const waiting: ts.Node[] = [own];
  // Statements that were already walked are skipped, so files that use each other don't keep the
  // loop running.
  const walked = new Set<ts.Node>();
  const collectChain = (start: ts.Symbol | undefined): void => {
    const seen = new Set<ts.Symbol>();
    let current = start;
    // Follows an alias one hop at a time, so that each import and re-export between the use and
    // the declaration is collected. The set of seen symbols ends circular re-exports.
    while (current && isAlias(current) && !seen.has(current)) {
      seen.add(current);
      const step = declarationOf(search, current, false);
      if (step) collected.add(step);
      current = checker.getImmediateAliasedSymbol(current);
    }
    const final = declarationOf(search, current);
    if (!final) return;
    collected.add(final);
    // The final declaration is walked in turn: a used `helper` leads to its statement in
    // "helper.ts", and from there to `deep`. An import has nothing further to follow.
    if (!ts.isImportDeclaration(final)) waiting.push(final);
  };
  // Starts with the export's own chain, which records a re-export such as `export { Card as Other
  // }` before the uses are walked.
  collectChain(symbol);
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    if (walked.has(next)) continue;
    walked.add(next);
    symbolsIn(search, next).forEach(collectChain);
  }
  return [...collected];
}

function locate(node: ts.Node): SourceLocation {
  const file = node.getSourceFile();
  const lineAt = (offset: number) => file.getLineAndCharacterOfPosition(offset).line + 1;
  // With the comment that documents it.
  const offset = lineAt(node.getStart(file, true));
  return { path: projectPath(file), offset, limit: lineAt(Math.max(node.end - 1, 0)) - offset + 1 };
}

function describeExport(search: Search, symbol: ts.Symbol | undefined): ProjectExports[string] {
  const own = declarationOf(search, symbol);
  // An unknown name and an exported type both give an empty object, so the caller still finds an
  // entry for each name.
  if (!symbol || !own) return {};
  const source = locate(own);
  const { mode } = search;
  const collected = mode === "transitive" ? collectAll(search, symbol, own) : mode ? collectUsed(search, own) : [];
  // Drops places within the export's own lines, which the source range already covers.
  const isInside = ({ path, offset, limit }: SourceLocation) =>
    path === source.path && offset >= source.offset && offset + limit <= source.offset + source.limit;
  const places = collected.map(locate).filter((place) => !isInside(place));
  // Statements that share the same lines give equal places, which are merged here.
  const references = [...new Map(places.map((place) => [JSON.stringify(place), place])).values()];
  return { source, ...(references.length > 0 && { references }) };
}

/** Finds where the exports of a project are declared, and what they use. */
export function* locateProjectExports(
  ts: TypeScript,
  { entry, files }: UIProject,
  names: string[],
  mode: ReferenceMode = false,
): Steps<ProjectExports> {
  const sources = Object.fromEntries(Object.entries(files).map(([path, text]) => [PROJECT_FOLDER + path, text]));
  // The library is empty, so imports from packages don't resolve, and only the project's own
  // statements can be found.
  const program = yield* createProgramCache(ts).build(sources, {});
  const { checker, target, exportsOf } = syntaxOf(ts, program);
  const isOwn = (node?: ts.Node) => node !== undefined && Object.hasOwn(sources, node.getSourceFile().fileName);
  const exports = exportsOf(program.getSourceFile(PROJECT_FOLDER + entry));
  const located: ProjectExports = {};
  for (const name of names) {
    yield;
    const symbol = exports.find((one) => one.name === name);
    located[name] = describeExport({ ts, checker, target, isOwn, mode }, symbol);
  }
  return located;
}

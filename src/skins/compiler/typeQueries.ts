/*
 * Answers questions about TypeScript declarations with source text or line ranges: which host
 * declarations some names need, where a project's exports and the things they use are written, and
 * which typings of a package to read. The first works on syntax alone, from one parsed source
 * file. The other two build a program and follow symbols through its type checker. The queries
 * share just the compiler and the type library given to the factory and keep nothing between
 * calls, so they can run in any order.
 */
import type { UIProject } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "./paths";
import { createProgramCache } from "./programCache";
import { projectPath } from "./report";
import { finish } from "./steps";
import type { ModuleTypes, ProjectExports, SourceLocation, TypeScript, VirtualFiles } from "./types";

/** False: where the exports are. True: and what they use. "transitive": and what that uses in turn, imports included. */
type ReferenceMode = boolean | "transitive";

/**
 * The never return type lets a call stand to the right of ?? without widening the result, as
 * typeEntry does.
 */
const fail = (message: string): never => {
  throw new Error(`UI_TYPES: ${message}`);
};

/**
 * A path that the program lacks gives no file, and a file without imports or exports has no module
 * symbol. Both end as an empty list, not as an error.
 */
const exportsOf = (checker: ts.TypeChecker, file: ts.SourceFile | undefined): ts.Symbol[] => {
  const module = file && checker.getSymbolAtLocation(file);
  return module ? checker.getExportsOfModule(module) : [];
};

/** A statement with the comments above it. */
const textOf = (statement: ts.Node): string => statement.getFullText().trim();

/** Questions about declarations that design tools ask. Each works on a program of its own. */
export function createTypeQueries(ts: TypeScript, typeLibrary: VirtualFiles) {
  const isAlias = (symbol: ts.Symbol): boolean => Boolean(symbol.flags & ts.SymbolFlags.Alias);

  /** The part of the host's declarations that matters for some names. */
  function describeProjectTypes(hostSource: string, names?: string | string[]): string {
    // An empty array does not count as leaving the names out: nothing gets marked, so just the
    // imports come back.
    if (names === undefined || names === "") return hostSource;
    // The last argument sets parent links. getFullText in textOf climbs them to find the source
    // file.
    const { statements } = ts.createSourceFile("host.ts", hostSource, ts.ScriptTarget.Latest, true);
    // A variable statement keeps its names inside its declaration list and has none itself, so it
    // can't be found by name here.
    const nameOf = (statement: ts.Statement): string | undefined => {
      const { name } = statement as ts.Statement & { name?: ts.Node };
      return name && ts.isIdentifier(name) ? name.text : undefined;
    };
    const declared = new Map(statements.map((statement) => [nameOf(statement), statement]));
    const marked = new Set<string>();
    const mark = (name: string): void => {
      const statement = declared.get(name);
      // Marking before following ends cycles: if A uses B and B uses A, the second visit to A
      // returns at once. Names that the host source doesn't declare, such as globals, stop here
      // too.
      if (!statement || marked.has(name)) return;
      marked.add(name);
      const follow = (node: ts.Node): void => {
        // There is no checker here, so names match by text. A property that is called like a
        // declared type pulls that type in as well.
        if (ts.isIdentifier(node)) mark(node.text);
        ts.forEachChild(node, follow);
      };
      follow(statement);
    };
    // One name and a list take the same path: [["A", "B"]].flat() gives ["A", "B"], and
    // ["A"].flat() stays as it is.
    [names].flat().forEach(mark);
    // Filtering the statements, not the map, keeps source order and returns overloads and merged
    // interfaces together, although the map holds one statement for a name.
    return statements
      .filter((statement) => ts.isImportDeclaration(statement) || marked.has(nameOf(statement) ?? ""))
      .map(textOf)
      .join("\n\n");
  }

  /** Where the exports of a project are written, and what they lean on. */
  function locateProjectExports(project: UIProject, names: string[], mode: ReferenceMode = false): ProjectExports {
    // The keys of this object also decide what isOwn accepts: a node belongs to the project if its
    // file name is among them.
    const sources = Object.fromEntries(
      Object.entries(project.files).map(([path, text]) => [PROJECT_FOLDER + path, text]),
    );
    const program = finish(createProgramCache(ts).build(sources, {}));
    const checker = program.getTypeChecker();
    const isOwn = (node: ts.Node | undefined): boolean =>
      node !== undefined && Object.hasOwn(sources, node.getSourceFile().fileName);

    // Goes from a symbol to the top-level statement that declares it, or gives undefined if that
    // lies outside the project or is a type. Without followsAlias, transitive mode gets the import
    // or re-export statement that introduces the name.
    function declarationOf(symbol: ts.Symbol | undefined, followsAlias = true): ts.Node | undefined {
      if (!symbol) return undefined;
      const followed = followsAlias && isAlias(symbol) ? checker.getAliasedSymbol(symbol) : symbol;
      let node: ts.Node | undefined = followed.valueDeclaration;
      // An import from a package has no declaration in the project. Transitive mode then falls
      // back to the import specifier, so that the import statement itself gets reported.
      if (mode === "transitive" && !isOwn(node)) node = symbol.declarations?.[0];
      if (!node || !isOwn(node)) return undefined;
      // For const a = 1 the declaration is just a = 1. Climbing to the child of the source file
      // gives the whole statement.
      while (!ts.isSourceFile(node) && !ts.isSourceFile(node.parent)) node = node.parent;
      if (ts.isTypeAliasDeclaration(node) || ts.isInterfaceDeclaration(node)) return undefined;
      // A namespace import resolves to a source file as a whole, which counts as an answer in
      // transitive mode alone.
      return ts.isSourceFile(node) && mode !== "transitive" ? undefined : node;
    }

    // In { color } the checker's usual answer is the new object's property. The shorthand call
    // gives the variable that the value is read from.
    const symbolAt = (node: ts.Identifier): ts.Symbol | undefined =>
      ts.isShorthandPropertyAssignment(node.parent)
        ? checker.getShorthandAssignmentValueSymbol(node.parent)
        : checker.getSymbolAtLocation(node);

    const identifiersIn = (node: ts.Node): ts.Identifier[] => {
      const found: ts.Identifier[] = [];
      const visit = (inner: ts.Node): void => {
        if (ts.isIdentifier(inner)) found.push(inner);
        ts.forEachChild(inner, visit);
      };
      visit(node);
      return found;
    };

    /** Every step on the way from a name to what it stands for, and what that uses. */
    function collectAll(symbol: ts.Symbol, own: ts.Node): Set<ts.Node> {
      const collected = new Set<ts.Node>();
      // Holds statements whose identifiers are still to be read. A statement can be queued by
      // several users or by itself, so walked makes sure that it is read once.
      const waiting: ts.Node[] = [own];
      const walked = new Set<ts.Node>();
      // Follows a name alias by alias. If it is imported from a file that re-exports it from
      // another, this collects the import, the re-export and finally the declaration.
      const collectChain = (start: ts.Symbol | undefined): void => {
        const seen = new Set<ts.Symbol>();
        let current = start;
        // Re-exports can form a circle, which seen breaks.
        while (current && isAlias(current) && !seen.has(current)) {
          seen.add(current);
          const step = declarationOf(current, false);
          if (step) collected.add(step);
          current = checker.getImmediateAliasedSymbol(current);
        }
        const final = declarationOf(current);
        if (!final) return;
        collected.add(final);
        // An import is reported but not walked, since it may bind other names that the code in
        // question doesn't use.
        if (!ts.isImportDeclaration(final)) waiting.push(final);
      };
      collectChain(symbol);
      for (let next = waiting.pop(); next; next = waiting.pop()) {
        if (walked.has(next)) continue;
        walked.add(next);
        identifiersIn(next).forEach((identifier) => collectChain(symbolAt(identifier)));
      }
      return collected;
    }

    function collectUsed(own: ts.Node): Set<ts.Node> {
      // Goes one step deep: what the used declarations use in turn is left out. The empty array
      // makes flatMap drop identifiers that have no declaration in the project, such as parameters
      // of library functions.
      const used = identifiersIn(own).flatMap((identifier) => declarationOf(symbolAt(identifier)) ?? []);
      // The export's own name and recursive calls resolve to the export itself, so it is taken
      // out.
      return new Set(used.filter((node) => node !== own && !ts.isImportDeclaration(node)));
    }

    function locate(node: ts.Node): SourceLocation {
      const file = node.getSourceFile();
      const lineAt = (offset: number) => file.getLineAndCharacterOfPosition(offset).line + 1;
      // With the comment that documents it.
      const offset = lineAt(node.getStart(file, true));
      return { path: projectPath(file), offset, limit: lineAt(Math.max(node.end - 1, 0)) - offset + 1 };
    }

    const exports = exportsOf(checker, program.getSourceFile(PROJECT_FOLDER + project.entry));
    const describe = (name: string): ProjectExports[string] => {
      const symbol = exports.find((one) => one.name === name);
      const own = declarationOf(symbol);
      // An unknown name, or one declared outside the project, gets an empty object, so the result
      // has an entry for each name that was asked for.
      if (!symbol || !own) return {};
      const source = locate(own);
      const collected = mode === "transitive" ? collectAll(symbol, own) : mode ? collectUsed(own) : [];
      const isInside = ({ path, offset, limit }: SourceLocation) =>
        path === source.path && offset >= source.offset && offset + limit <= source.offset + source.limit;
      // Drops what the reader of the source range sees anyway. With offset 10 and limit 5, a place
      // at 12 with limit 3 is dropped (15 <= 15), and one with limit 4 stays.
      const places = [...collected].map(locate).filter((place) => !isInside(place));
      // Two statements on one line give equal places in separate objects, so they are compared as
      // JSON.
      const references = [...new Map(places.map((place) => [JSON.stringify(place), place])).values()];
      return { source, ...(references.length > 0 && { references }) };
    };
    return Object.fromEntries(names.map((name) => [name, describe(name)]));
  }

  // Gives the entry relative to root. With types set to "./dist/main" it tries dist/main,
  // dist/main.d.ts and dist/main/index.d.ts, and the first that exists wins. Without a manifest
  // the search starts from index.d.ts.
  function typeEntry(files: VirtualFiles, root: string): string {
    const manifest = JSON.parse(files[`${root}package.json`] ?? "{}") as { types?: string; typings?: string };
    const named = String(manifest.types ?? manifest.typings ?? "index.d.ts").replace(/^\.\//, "");
    const entry = [named, `${named}.d.ts`, `${named}/index.d.ts`].find((path) => Object.hasOwn(files, root + path));
    return entry ?? fail("安装包未提供此模块的类型入口。");
  }

  /** What a package declares: whole files, or only what some of its exports need. */
  function readModuleTypes(
    module: string,
    extraFiles: VirtualFiles = {},
    paths: string[] = [],
    exports: string[] = [],
  ): ModuleTypes {
    const files = { ...typeLibrary, ...extraFiles };
    const own = `/node_modules/${module}/`;
    const hasOwn = Object.keys(files).some((path) => path.startsWith(own) && path.endsWith(".d.ts"));
    const root = hasOwn ? own : `/node_modules/@types/${module.replace(/^@/, "").replace("/", "__")}/`;
    const entry = typeEntry(files, root);
    if (exports.length > 0) {
      if (paths.length > 0) fail("exports 与 paths 不能同时提供。");
      return { entry, ...sliceModuleTypes(files, root, entry, exports) };
    }
    // A path must be relative to the package, free of parent steps and an existing declaration
    // file. One that fails ends the whole request, and the default entry has to pass as well.
    const isFile = (path: unknown): boolean =>
      typeof path === "string" &&
      !path.startsWith("/") &&
      !path.split("/").includes("..") &&
      path.endsWith(".d.ts") &&
      Object.hasOwn(files, root + path);
    const wanted = paths.length > 0 ? paths : [entry];
    const missing = wanted.find((path) => !isFile(path));
    if (missing !== undefined) fail(`声明文件 ${missing} 不存在；请使用包入口中引用的相对包路径。`);
    return { entry, files: Object.fromEntries(wanted.map((path) => [path, files[root + path]!])) };
  }

  function sliceModuleTypes(
    files: VirtualFiles,
    root: string,
    entry: string,
    names: string[],
  ): Omit<ModuleTypes, "entry"> {
    const program = finish(createProgramCache(ts).build({ [root + entry]: files[root + entry]! }, files));
    const checker = program.getTypeChecker();
    const exports = exportsOf(checker, program.getSourceFile(root + entry));
    // Maps a taken statement to its distance from the request: 0 for an export or its props, 1 for
    // what those mention. Statements one step further go into mentioned and come back as
    // references without their text.
    const included = new Map<ts.Node, number>();
    const mentioned = new Map<ts.Node, { name: string; path: string }>();

    // A node_modules folder nested below root holds other packages, whose declarations are not
    // this package's to show.
    const isInPackage = (path: string) => path.startsWith(root) && !path.slice(root.length).includes("node_modules/");
    // Stops inside a namespace too, so that one member can be taken without the rest of it.
    const statementOf = (declaration: ts.Node): ts.Node => {
      let node = declaration;
      while (!ts.isSourceFile(node) && !ts.isSourceFile(node.parent) && !ts.isModuleBlock(node.parent))
        node = node.parent;
      return node;
    };
    /** Not the left side of "a.b", which only leads to the name. */
    const isName = (node: ts.Identifier, { parent } = node): boolean =>
      !(ts.isQualifiedName(parent) && parent.left === node) &&
      !(ts.isPropertyAccessExpression(parent) && parent.expression === node);

    function include(symbol: ts.Symbol | undefined, depth: number): void {
      const followed = symbol && isAlias(symbol) ? checker.getAliasedSymbol(symbol) : symbol;
      for (const declaration of followed?.declarations ?? []) {
        const { fileName } = declaration.getSourceFile();
        const statement = statementOf(declaration);
        // A statement already taken at the same or a smaller depth is skipped, which also ends
        // cycles. One taken at depth 1 is visited again when it turns up at depth 0, because its
        // own mentions then move from 2 to 1 and get rendered.
        if (!isInPackage(fileName) || ts.isSourceFile(statement) || (included.get(statement) ?? Infinity) <= depth)
          continue;
        if (depth > 1) {
          mentioned.set(
            statement,
            mentioned.get(statement) ?? { name: followed!.name, path: fileName.slice(root.length) },
          );
          continue;
        }
        included.set(statement, depth);
        const visit = (node: ts.Node): void => {
          if (ts.isIdentifier(node) && isName(node)) include(checker.getSymbolAtLocation(node), depth + 1);
          ts.forEachChild(node, visit);
        };
        visit(statement);
      }
    }

    // Treats the props of a component as if they had been asked for by name. They come from the
    // first parameter of a function or the props of a class instance, and at depth 0 the types
    // that they mention are rendered too.
    function includeProps(symbol: ts.Symbol): void {
      const followed = isAlias(symbol) ? checker.getAliasedSymbol(symbol) : symbol;
      const place = followed.valueDeclaration ?? followed.declarations?.[0];
      if (!place) return;
      const type = checker.getTypeOfSymbolAtLocation(followed, place);
      const props = [
        ...type.getCallSignatures().map((signature) => signature.parameters[0]),
        ...type.getConstructSignatures().map((signature) => signature.getReturnType().getProperty("props")),
      ];
      for (const one of props) {
        if (!one) continue;
        const given = checker.getTypeOfSymbolAtLocation(one, one.valueDeclaration ?? place);
        // Readonly is declared outside the package, so include would drop it. Its argument leads
        // to the actual props type.
        const isReadonly = given.aliasSymbol?.name === "Readonly" && given.aliasTypeArguments?.[0];
        const bare = isReadonly || given;
        // An intersection behind a type alias has no symbol of its own, so the alias is tried
        // first.
        include(bare.aliasSymbol ?? bare.symbol, 0);
      }
    }

    for (const name of names) {
      const symbol = exports.find((one) => one.name === name) ?? fail(`模块未导出 ${name}，请检查原语目录。`);
      include(symbol, 0);
      includeProps(symbol);
    }

    const render = (statements: readonly ts.Statement[]): string =>
      statements
        .flatMap((statement) => {
          if (included.has(statement) || ts.isImportDeclaration(statement)) return [textOf(statement)];
          return ts.isModuleDeclaration(statement) ? renderNamespace(statement) : [];
        })
        .join("\n\n");

    // Rebuilds the shell of a namespace around its taken members, or gives nothing if there are
    // none. In namespace A.B the body of A is again a namespace, hence the recursion.
    function renderNamespace(node: ts.ModuleDeclaration): string[] {
      const { body } = node;
      const inner = !body
        ? ""
        : ts.isModuleBlock(body)
          ? render(body.statements)
          : ts.isModuleDeclaration(body)
            ? renderNamespace(body).join("")
            : "";
      if (!inner) return [];
      const modifiers = (node.modifiers ?? []).map((modifier) => modifier.getText()).join(" ");
      return [`${modifiers} namespace ${node.name.getText()} {\n${inner}\n}`.trim()];
    }

    const touched = [...new Set([...included.keys()].map((statement) => statement.getSourceFile()))];
    // A statement that was merely mentioned for one name may be taken for a later one, so this
    // waits until all names are done.
    const open = [...mentioned].filter(([statement]) => !included.has(statement)).map(([, reference]) => reference);
    const references = [...new Map(open.map((one) => [`${one.path}\n${one.name}`, one])).values()];
    return {
      files: Object.fromEntries(touched.map((file) => [file.fileName.slice(root.length), render(file.statements)])),
      ...(references.length > 0 && { references }),
    };
  }

  return { describeProjectTypes, locateProjectExports, readModuleTypes };
}

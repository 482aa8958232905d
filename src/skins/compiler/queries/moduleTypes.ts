/*
 * Answers what an installed package declares, either as whole declaration files or as a slice
 * around some exports. Both ways first find the folder with the types and its entry file. Whole
 * files are handed over as they are, without parsing, while a slice needs a built program whose
 * symbols lead from each export to the statements that it mentions. These statements gather in
 * maps that the including functions share, and the result is rendered from them after the last
 * export.
 */
import type ts from "typescript";
import { createProgramCache } from "../programCache";
import { syntaxOf, type Syntax } from "../rules/syntax";
import type { Steps } from "../steps";
import type { ModuleTypes, TypeScript, VirtualFiles } from "../types";
import { textOf } from "./hostTypes";

/**
 * The return type `never` lets callers write `value ?? fail(...)` and go on with a value that is
 * surely defined.
 */
const fail = (message: string): never => {
  throw new Error(`UI_TYPES: ${message}`);
};

/** The package's own folder, or the one that holds its types. */
function typeRoot(files: VirtualFiles, module: string): string {
  const own = `/node_modules/${module}/`;
  const hasOwn = Object.keys(files).some((path) => path.startsWith(own) && path.endsWith(".d.ts"));
  return hasOwn ? own : `/node_modules/@types/${module.replace(/^@/, "").replace("/", "__")}/`;
}

function typeEntry(files: VirtualFiles, root: string): string {
  const manifest = JSON.parse(files[`${root}package.json`] ?? "{}") as { types?: string; typings?: string };
  const named = String(manifest.types ?? manifest.typings ?? "index.d.ts").replace(/^\.\//, "");
  // The manifest may name the entry without its ending. For "lib/main" this tries "lib/main",
  // "lib/main.d.ts" and "lib/main/index.d.ts" in this order. A package without a manifest falls
  // back to "index.d.ts".
  const entry = [named, `${named}.d.ts`, `${named}/index.d.ts`].find((path) => Object.hasOwn(files, root + path));
  return entry ?? fail("安装包未提供此模块的类型入口。");
}

/**
 * Gathers the declarations of some exports of a package, and of what they mention. Declarations further away are only
 * listed by name.
 */
function createSlice({ ts, checker, target }: Syntax, root: string) {
  // Maps each included statement to the smallest depth at which it was reached: 0 for what was
  // asked for, 1 for what that mentions.
  const included = new Map<ts.Node, number>();
  const mentioned = new Map<ts.Node, { name: string; path: string }>();

  // A nested node_modules folder belongs to another package, although its path starts with the
  // same root.
  const isInPackage = (path: string) => path.startsWith(root) && !path.slice(root.length).includes("node_modules/");
  const statementOf = (declaration: ts.Node): ts.Node => {
    let node = declaration;
    // Climbs to the outermost statement of the file or of a namespace block, because these are the
    // units that rendering can choose. A declaration that is the file itself stays as it is, and
    // `include` skips it.
    while (!ts.isSourceFile(node) && !ts.isSourceFile(node.parent) && !ts.isModuleBlock(node.parent))
      node = node.parent;
    return node;
  };
  /** Not the left side of "a.b", which only leads to the name. */
  const isName = (node: ts.Identifier, { parent } = node): boolean =>
    !(ts.isQualifiedName(parent) && parent.left === node) &&
    !(ts.isPropertyAccessExpression(parent) && parent.expression === node);

  function include(symbol: ts.Symbol | undefined, depth = 0): void {
    const followed = target(symbol);
    for (const declaration of followed?.declarations ?? []) {
      const { fileName } = declaration.getSourceFile();
      const statement = statementOf(declaration);
      // A statement is walked again only when it is reached at a smaller depth, since its
      // neighbours then come nearer too. The same condition ends cycles between types that mention
      // each other.
      if (!isInPackage(fileName) || ts.isSourceFile(statement) || (included.get(statement) ?? Infinity) <= depth)
        continue;
      // From depth 2 on, a statement is only noted by name and not walked, which keeps the slice
      // small.
      if (depth > 1) {
        if (!mentioned.has(statement))
          mentioned.set(statement, { name: followed!.name, path: fileName.slice(root.length) });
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

  /** Includes the type of a component's props, which is declared apart from the component. */
  function includeProps(symbol: ts.Symbol): void {
    const followed = target(symbol)!;
    const place = followed.valueDeclaration ?? followed.declarations?.[0];
    if (!place) return;
    const type = checker.getTypeOfSymbolAtLocation(followed, place);
    // A function component takes its props as the first parameter, while a class component has
    // them as the `props` property of its instances.
    const props = [
      ...type.getCallSignatures().map((signature) => signature.parameters[0]),
      ...type.getConstructSignatures().map((signature) => signature.getReturnType().getProperty("props")),
    ];
    for (const one of props) {
      if (!one) continue;
      const given = checker.getTypeOfSymbolAtLocation(one, one.valueDeclaration ?? place);
      // Unwraps `Readonly<Props>` to `Props`. Otherwise the symbol would lead to the standard
      // library's `Readonly`, which lies outside the package and would be skipped.
      const isReadonly = given.aliasSymbol?.name === "Readonly" && given.aliasTypeArguments?.[0];
      const bare = isReadonly || given;
      // Depth 0 treats the props as if they had been asked for, so the types that they mention are
      // included as well and not just listed.
      include(bare.aliasSymbol ?? bare.symbol);
    }
  }

  function finish(): Omit<ModuleTypes, "entry"> {
    const touched = [...new Set([...included.keys()].map((statement) => statement.getSourceFile()))];
    // A statement that was first only mentioned may have been included later from a nearer place,
    // so this can be sorted out only at the end.
    const open = [...mentioned].filter(([statement]) => !included.has(statement)).map(([, reference]) => reference);
    // Several statements can declare one name, such as overloads, so a reference is listed once
    // for each path and name.
    const references = [...new Map(open.map((one) => [`${one.path}\n${one.name}`, one])).values()];
    return {
      files: Object.fromEntries(
        touched.map(({ fileName, statements }) => [fileName.slice(root.length), render(ts, statements, included)]),
      ),
      ...(references.length > 0 && { references }),
    };
  }

  return { include, includeProps, finish };
}

type Chosen = ReadonlyMap<ts.Node, unknown>;

/** Writes the chosen statements, each inside its namespace. */
function render(ts: TypeScript, statements: readonly ts.Statement[], chosen: Chosen): string {
  return statements
    .flatMap((statement) => {
      // Imports stay even when nothing was chosen beside them, because the chosen statements may
      // rely on them.
      if (chosen.has(statement) || ts.isImportDeclaration(statement)) return [textOf(statement)];
      return (ts.isModuleDeclaration(statement) && renderNamespace(ts, statement, chosen)) || [];
    })
    .join("\n\n");
}

function renderNamespace(ts: TypeScript, { body, modifiers, name }: ts.ModuleDeclaration, chosen: Chosen): string {
  let inner = "";
  if (body && ts.isModuleBlock(body)) inner = render(ts, body.statements, chosen);
  // The inner part of "namespace a.b".
  if (body && ts.isModuleDeclaration(body)) inner = renderNamespace(ts, body, chosen);
  // A namespace in which nothing was chosen, not even in its inner parts, is left out.
  if (!inner) return "";
  const words = [...(modifiers ?? []).map((modifier) => modifier.getText()), "namespace", name.getText()];
  return `${words.join(" ")} {\n${inner}\n}`;
}

function* sliceModuleTypes(
  ts: TypeScript,
  files: VirtualFiles,
  root: string,
  entry: string,
  names: string[],
): Steps<Omit<ModuleTypes, "entry">> {
  // The entry is the only root. The package's other files get into the program through its imports
  // and references, with `files` as the library.
  const program = yield* createProgramCache(ts).build({ [root + entry]: files[root + entry]! }, files);
  const syntax = syntaxOf(ts, program);
  yield;
  const exports = syntax.exportsOf(program.getSourceFile(root + entry));
  const slice = createSlice(syntax, root);
  for (const name of names) {
    const symbol = exports.find((one) => one.name === name) ?? fail(`模块未导出 ${name}，请检查原语目录。`);
    slice.include(symbol);
    yield;
    // Runs after `include`, which has put the props at depth 1 at most. Reaching them again at
    // depth 0 takes their own neighbours in.
    slice.includeProps(symbol);
    yield;
  }
  return slice.finish();
}

/** What a package declares: whole files, or only what some of its exports need. */
export function* readModuleTypes(
  ts: TypeScript,
  files: VirtualFiles,
  module: string,
  paths: string[] = [],
  exports: string[] = [],
): Steps<ModuleTypes> {
  const root = typeRoot(files, module);
  const entry = typeEntry(files, root);
  if (exports.length > 0) {
    if (paths.length > 0) fail("exports 与 paths 不能同时提供。");
    return { entry, ...(yield* sliceModuleTypes(ts, files, root, entry, exports)) };
  }
  // Paths are relative to the package's root. Absolute paths and ".." are refused, and so is
  // anything but a declaration file that the given files hold.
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

import { readFileSync, renameSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import ts from "typescript";

const root = join(__dirname, "..");
const folder = join(root, "src/skins/compiler");

/** What skins may import, and the standard library that they are checked against. */
const probe = `
/// <reference lib="es2022.full" />
import "react";
import "react/jsx-runtime";
import "react-native";
import "react-native-svg";
import "expo-blur";
`;

const options: ts.CompilerOptions = {
  target: ts.ScriptTarget.ES2022,
  module: ts.ModuleKind.ESNext,
  moduleResolution: ts.ModuleResolutionKind.Bundler,
  types: [],
  noEmit: true,
};

/** Every declaration file that the probe reaches, by its path. */
function reachedFiles(): readonly ts.SourceFile[] {
  const probePath = join(root, "typeLibraryProbe.ts");
  const host = ts.createCompilerHost(options);
  const { getSourceFile } = host;
  host.getSourceFile = (path, ...rest) =>
    path === probePath ? ts.createSourceFile(path, probe, rest[0]) : getSourceFile.call(host, path, ...rest);
  const program = ts.createProgram([probePath], options, host);
  return program.getSourceFiles().filter(({ fileName }) => fileName !== probePath);
}

/** Removes declarations that would mislead the checks or only take space. The key is the end of a file's path. */
const changes: [ending: string, change: (text: string) => string][] = [
  // The app draws no HTML: <div> must be an error, and a message about "any element" mustn't list 180 tags.
  ["@types/react/index.d.ts", (text) => text.replace(/^"?\w+"?: React\.(DetailedHTMLProps|SVG\w+)<.*>;\n/gm, "")],
  ["csstype/index.d.ts", () => "export interface Properties<Length = string | number, Time = string> {}"],
  // The DOM library declares the rest of this file. The file's own `require` would return `any`, even for images.
  [
    "react-native/src/types/globals.d.ts",
    () => "declare const __DEV__: boolean;\ndeclare function setImmediate(handler: () => void): number;",
  ],
  // react-native-svg imports these types under names that react-native no longer exports.
  [
    "react-native/types_generated/index.d.ts",
    (text) => `${text}
export type { HostInstance as NativeMethods } from "./src/private/types/HostInstance";
export type ImageLoadEventData = import("./Libraries/Image/Image").ImageLoadEvent["nativeEvent"];`,
  ],
];

const printer = ts.createPrinter({ removeComments: true });

function compact(file: ts.SourceFile): string {
  const text = printer.printFile(file).replace(/^ +/gm, "");
  const change = changes.find(([ending]) => file.fileName.endsWith(`/${ending}`))?.[1];
  return change ? change(text) : text;
}

/** The declaration of `UINode` as skins see it. */
function nodeTypes(): string {
  const source = readFileSync(join(root, "packages/loom-ui/src/nodes.ts"), "utf8");
  return ts.transpileDeclaration(source, {
    compilerOptions: { ...options, removeComments: true },
    fileName: "nodes.ts",
  }).outputText;
}

/** In characters. A phone parses each file in one go, and the app can't do anything else meanwhile. */
const LARGEST_FILE = 60_000;

/** Splits a large file of global declarations into several, and makes the original file refer to them. */
function split([path, text]: [string, string]): [string, string][] {
  const file = ts.createSourceFile(path, text, options.target!);
  if (text.length <= LARGEST_FILE || ts.isExternalModule(file)) return [[path, text]];
  const parts: string[] = [];
  let start = file.statements[0]!.pos;
  for (const { pos, end } of file.statements) {
    if (end - start <= LARGEST_FILE) continue;
    parts.push(text.slice(start, pos));
    start = pos;
  }
  parts.push(text.slice(start));
  const nameOf = (place: number) => path.replace(/d\.ts$/, `part${place}.d.ts`);
  const references = parts.map((_, place) => `/// <reference path="${basename(nameOf(place))}" />\n`);
  return [[path, references.join("")], ...parts.map((part, place): [string, string] => [nameOf(place), part])];
}

function buildTypeLibrary(): Record<string, string> {
  const files = reachedFiles().map((file): [string, string] => [
    file.fileName.slice(file.fileName.lastIndexOf("/node_modules/")),
    compact(file),
  ]);
  return {
    ...Object.fromEntries(files.flatMap(split)),
    // The skin compiler doesn't read the `exports` of packages, so these files tell it where the types are.
    "/node_modules/react-native/package.json": '{"types":"types_generated/index.d.ts"}',
    "/node_modules/@react-native/virtualized-lists/package.json": '{"types":"types_generated/index.d.ts"}',
    "/node_modules/react-native-svg/package.json": '{"types":"lib/typescript/index.d.ts"}',
    "/node_modules/expo-blur/package.json": '{"types":"build/index.d.ts"}',
    "/node_modules/@ostrel/loom-ui/nodes/index.d.ts": nodeTypes(),
  };
}

/** Writes another file and renames it, since several programs may write or read the library at once. */
function write(name: string, text: string): void {
  const part = join(folder, `${name}.${process.pid}.part`);
  writeFileSync(part, text);
  renameSync(part, join(folder, name));
}

if (require.main === module) {
  // The browser fetches TypeScript as a file of its own: built into the app, it would double every page load.
  write("typescript.generated.script", readFileSync(join(root, "node_modules/typescript/lib/typescript.js"), "utf8"));
  write("typeLibrary.generated.json", JSON.stringify(buildTypeLibrary()));
}

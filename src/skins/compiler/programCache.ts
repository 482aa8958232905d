import type ts from "typescript";
import { normalizePath } from "./paths";
import type { Steps } from "./steps";
import type { TypeScript, VirtualFiles } from "./types";

/** The module that stands for the host, and the file that holds its types. */
export type HostModule = { name: string; path: string };

const LIBRARY_FOLDER = "/node_modules/";
const STANDARD_LIBRARY = "/node_modules/typescript/lib/";
const DEFAULT_LIBRARY = `${STANDARD_LIBRARY}lib.es2022.full.d.ts`;

/** Functions that TypeScript has, but doesn't declare in its types. */
type Internals = {
  bindSourceFile(file: ts.SourceFile, options: ts.CompilerOptions): void;
  getSetExternalModuleIndicator(options: ts.CompilerOptions): (file: ts.SourceFile) => void;
};

export const compilerOptions = (ts: TypeScript): ts.CompilerOptions => ({
  strict: true,
  noEmit: true,
  skipLibCheck: true,
  esModuleInterop: true,
  resolveJsonModule: true,
  // Without this, TypeScript looks for packages that replace parts of the standard library.
  libReplacement: false,
  target: ts.ScriptTarget.ES2022,
  module: ts.ModuleKind.CommonJS,
  moduleResolution: ts.ModuleResolutionKind.Node10,
  jsx: ts.JsxEmit.ReactJSX,
  types: ["react"],
  typeRoots: ["/node_modules/@types"],
});

function areSame(a: VirtualFiles, b: VirtualFiles): boolean {
  if (a === b) return true;
  const paths = Object.keys(a);
  return paths.length === Object.keys(b).length && paths.every((path) => a[path] === b[path]);
}

/** Every folder above the files, the root included. */
function foldersOf(paths: string[]): Set<string> {
  const folders = new Set([""]);
  for (const path of paths) {
    let folder = normalizePath(path);
    while (folder.includes("/")) {
      folder = folder.slice(0, folder.lastIndexOf("/"));
      if (folders.has(folder)) break;
      folders.add(folder);
    }
  }
  return folders;
}

/**
 * Builds programs over texts in memory. The last one and its parsed files are kept, so that a program with one changed
 * file parses that file only.
 */
export function createProgramCache(ts: TypeScript) {
  const options = compilerOptions(ts);
  const { bindSourceFile, getSetExternalModuleIndicator } = ts as unknown as Internals;
  let library: VirtualFiles = {};
  let sources: VirtualFiles = {};
  let hostModule: HostModule | undefined;
  let folders = new Set<string>();
  let program: ts.Program | undefined;
  /** Remembers the last check, so that files which a change can't have affected aren't checked again. */
  let checked: ts.SemanticDiagnosticsBuilderProgram | undefined;
  let parsedFiles = 0;
  let programBuilds = 0;
  const sourceFiles = new Map<string, ts.SourceFile>();
  /** The resolved imports of the type library. No project can change them. */
  const libraryImports = new Map<string, ts.ResolvedModuleWithFailedLookupLocations>();

  const readFile = (path: string): string | undefined => sources[path] ?? library[path];

  function resolve(name: string, from: string): ts.ResolvedModuleWithFailedLookupLocations {
    if (name === hostModule?.name) {
      return { resolvedModule: { resolvedFileName: hostModule.path, extension: ts.Extension.Ts } };
    }
    if (!from.startsWith(LIBRARY_FOLDER)) return ts.resolveModuleName(name, from, options, host);
    const key = `${from.slice(0, from.lastIndexOf("/"))}\n${name}`;
    const known = libraryImports.get(key) ?? ts.resolveModuleName(name, from, options, host);
    libraryImports.set(key, known);
    return known;
  }

  const host: ts.CompilerHost = {
    readFile,
    fileExists: (path) => readFile(path) !== undefined,
    directoryExists: (path) => folders.has(normalizePath(path)),
    getCurrentDirectory: () => "/",
    getDefaultLibFileName: () => DEFAULT_LIBRARY,
    getCanonicalFileName: (path) => path,
    useCaseSensitiveFileNames: () => true,
    getNewLine: () => "\n",
    writeFile: () => undefined,
    hasInvalidatedResolutions: () => true,
    resolveModuleNameLiterals: (names, from) => names.map(({ text }) => resolve(text, from)),
    getSourceFile(path, version, _onError, createAnew) {
      const text = readFile(path);
      if (text === undefined) return undefined;
      const kept = sourceFiles.get(path);
      if (kept?.text === text && !createAnew) return kept;
      const file = ts.createSourceFile(path, text, version, true);
      // TypeScript compares the versions to find out which files have changed.
      Object.assign(file, { version: text });
      sourceFiles.set(path, file);
      parsedFiles += 1;
      return file;
    },
  };

  /** The files that this one refers to or imports. */
  function filesBehind(file: ts.SourceFile): string[] {
    const { fileName, referencedFiles, libReferenceDirectives, statements } = file;
    const isOwn = !fileName.startsWith(LIBRARY_FOLDER);
    const folder = fileName.slice(0, fileName.lastIndexOf("/") + 1);
    const imported = statements.flatMap((statement) => {
      const name = (statement as ts.ImportDeclaration | ts.ExportDeclaration).moduleSpecifier;
      // The project's own files are parsed anyway.
      if (!name || !ts.isStringLiteral(name) || (isOwn && name.text.startsWith("."))) return [];
      return resolve(name.text, fileName).resolvedModule?.resolvedFileName ?? [];
    });
    return [
      ...referencedFiles.map((one) => `/${normalizePath(folder + one.fileName)}`),
      ...libReferenceDirectives.map((one) => `${STANDARD_LIBRARY}lib.${one.fileName}.d.ts`),
      ...imported,
    ];
  }

  /**
   * `createProgram` parses all files in one long step. This parses them before, one by one. Files that it misses are
   * still parsed by `createProgram`.
   */
  function* parseAhead(roots: string[]): Steps<void> {
    const how = {
      languageVersion: options.target!,
      setExternalModuleIndicator: getSetExternalModuleIndicator(options),
    };
    const paths = new Set([DEFAULT_LIBRARY, ...roots]);
    for (const path of paths) {
      const file = host.getSourceFile(path, how);
      if (file) for (const next of filesBehind(file)) paths.add(next);
      yield;
    }
  }

  return {
    *build(newSources: VirtualFiles, newLibrary: VirtualFiles, newHostModule?: HostModule): Steps<ts.Program> {
      if (JSON.stringify(newHostModule) !== JSON.stringify(hostModule) || !areSame(newLibrary, library)) {
        program = undefined;
        checked = undefined;
        sourceFiles.clear();
        libraryImports.clear();
        parsedFiles = 0;
        programBuilds = 0;
      }
      library = newLibrary;
      hostModule = newHostModule;
      if (program && areSame(newSources, sources)) return program;

      sources = newSources;
      folders = foldersOf([...Object.keys(sources), ...Object.keys(library)]);
      const roots = Object.keys(sources).filter((path) => !path.endsWith(".json"));
      if (!program) yield* parseAhead(roots);
      program = ts.createProgram(roots, options, host, program);
      programBuilds += 1;
      yield;
      for (const file of program.getSourceFiles()) {
        bindSourceFile(file, options);
        yield;
      }
      for (const path of sourceFiles.keys()) {
        if (!program.getSourceFile(path)) sourceFiles.delete(path);
      }
      return program;
    },
    /** What the type checker says about the last program. */
    *diagnose(): Steps<readonly ts.Diagnostic[]> {
      if (!program) return [];
      if (checked?.getProgram() !== program) {
        checked = ts.createSemanticDiagnosticsBuilderProgram(program, { createHash: (text) => text }, checked);
      }
      yield;
      while (checked.getSemanticDiagnosticsOfNextAffectedFile()) yield;
      // The function also takes this kind of program, though its types don't say so.
      return ts.getPreEmitDiagnostics(checked as unknown as ts.Program);
    },
    getStats: () => ({ programs: program ? 1 : 0, sourceFiles: sourceFiles.size, parsedFiles, programBuilds }),
  };
}

export type ProgramCache = ReturnType<typeof createProgramCache>;

import {
  createLoaderScript,
  LOOM_UI_VERSION,
  UI_PROTOCOL_VERSION,
  type UIArtifact,
  type UIDiagnostic,
} from "@ostrel/loom-ui";
import { checkModule, type ModuleNeeds } from "./checkModule";
import { PROJECT_FOLDER } from "./paths";
import type { ProgramCache } from "./programCache";
import { positionOf, projectPath } from "./report";
import { bindingAnalysis, type AnalysisMemory } from "./rules/bindingAnalysis";
import { closedNames } from "./rules/closedNames";
import { coverRule } from "./rules/coverRule";
import { engineRule } from "./rules/engineRule";
import { hostCalls } from "./rules/hostCalls";
import { nodeContractRule } from "./rules/nodeContractRule";
import { presentationImportRule } from "./rules/presentationImportRule";
import { viewportRule } from "./rules/viewportRule";
import { wayOut } from "./rules/wayOut";
import type { Steps } from "./steps";
import { transpile, type Transpiled } from "./transpile";
import type { TypeScript, UICompileInput, UICompileResult, VirtualFiles } from "./types";
import { validateProject, type ValidProject } from "./validateProject";
import { createVirtualProject } from "./virtualProject";

/** What one compile leaves for the next. */
export type CompileMemory = {
  programs: ProgramCache;
  /** What each file was transpiled to, with the text that it was made from. */
  emitted: Map<string, Transpiled & { text: string }>;
  bindings: AnalysisMemory;
  demands: AnalysisMemory;
};

export type UnsignedResult = Omit<UICompileResult, "artifact"> & { artifact?: Omit<UIArtifact, "version"> };

/** In bytes, at two for each character. */
const LARGEST_EMIT_CACHE = 4 * 1024 * 1024;

/**
 * The type errors in the project and in the files that tie it to its host. Errors in the type library aren't the skin's
 * fault.
 */
function* typeDiagnostics(ts: TypeScript, programs: ProgramCache, sources: VirtualFiles): Steps<UIDiagnostic[]> {
  return (yield* programs.diagnose())
    .filter(({ file }) => !file || Object.hasOwn(sources, file.fileName))
    .map(({ code, messageText, file, start = 0 }) => ({
      code: `TS${code}`,
      message: ts.flattenDiagnosticMessageText(messageText, "\n"),
      ...(file && { file: projectPath(file), ...positionOf(file, start) }),
    }));
}

function createEmitter(ts: TypeScript, memory: CompileMemory) {
  const emitted: CompileMemory["emitted"] = new Map();
  let total = 0;
  return {
    emit(path: string, text: string): Transpiled {
      const known = memory.emitted.get(path);
      const output = known?.text === text ? known : { ...transpile(ts, path, text), text };
      total += 2 * (text.length + output.script.length + output.sourceMap.length);
      if (total <= LARGEST_EMIT_CACHE) emitted.set(path, output);
      return output;
    },
    finish: () => (memory.emitted = emitted),
  };
}

type Modules = { scripts: Record<string, string>; sourceMaps: Record<string, unknown>; needs: ModuleNeeds };

function createArtifact(
  { definition, surface, capabilities }: UICompileInput,
  project: ValidProject,
  modules: Modules,
) {
  const { entry, files } = project;
  const { packages, assets } = modules.needs;
  const collator = new Intl.Collator();
  return {
    loomUIVersion: LOOM_UI_VERSION,
    surface,
    source: files[entry]!,
    project: { entry, files },
    javascript: createLoaderScript({ files: modules.scripts, entry, withAssets: assets.size > 0, isGuarded: true }),
    sourceMap: JSON.stringify(modules.sourceMaps),
    protocolVersion: UI_PROTOCOL_VERSION,
    definitionId: definition.id,
    definitionVersion: definition.version,
    platform: capabilities.platform,
    fonts: [],
    modules: [...packages].sort(),
    ...(assets.size > 0 && {
      assets: Object.fromEntries([...assets].sort(([a], [b]) => collator.compare(a, b))),
    }),
  };
}

/** Compiles a project. Only the artifact's version is still missing from the result. */
export function* compileProject(
  ts: TypeScript,
  input: UICompileInput,
  typeLibrary: VirtualFiles,
  memory: CompileMemory,
): Steps<UnsignedResult> {
  const project = validateProject(input);
  if ("code" in project) return { diagnostics: [project] };

  const diagnostics: UIDiagnostic[] = [];
  const { sources, library, hostModule } = createVirtualProject(
    project,
    input.definition.module,
    typeLibrary,
    diagnostics,
  );
  const program = yield* memory.programs.build(sources, library, hostModule);
  const sourceFile = (path: string) => program.getSourceFile(PROJECT_FOLDER + path)!;
  const files = Object.keys(project.files)
    .filter((path) => !path.endsWith(".json"))
    .map(sourceFile);

  const { bindings, demands: wanted = {}, exports, nodes, styleExports } = project.contract;
  const entry = sourceFile(project.entry);
  // The type check comes first, so that the types are known when the rules ask for them.
  const typeFaults = yield* typeDiagnostics(ts, memory.programs, sources);
  const rule = { ts, program, files, diagnostics };
  for (const check of [viewportRule, presentationImportRule, closedNames, engineRule, coverRule]) {
    check(rule);
    yield;
  }
  hostCalls(rule, { entry, exports });
  bindingAnalysis({ ts, program, entry, bindings, diagnostics, memory: memory.bindings });
  const demands: UIDiagnostic[] = [];
  bindingAnalysis({ ts, program, entry, bindings: wanted, diagnostics: demands, memory: memory.demands });
  if (demands.length > 0) wayOut(rule, { entry, demands: wanted });
  if (nodes) nodeContractRule({ ts, program, entry, nodes, styleExports, diagnostics });
  diagnostics.push(...typeFaults);

  const needs: ModuleNeeds = { packages: new Set(), assetPaths: new Set(), assets: new Map() };
  const scripts: Record<string, string> = {};
  const sourceMaps: Record<string, unknown> = {};
  const emitter = createEmitter(ts, memory);
  for (const [path, text] of Object.entries(project.files)) {
    if (path.endsWith(".json")) {
      try {
        scripts[path] = JSON.stringify(JSON.parse(text));
      } catch {
        diagnostics.push({ code: "UI_JSON", message: "资源 JSON 无效", file: path });
      }
      continue;
    }
    if (path.endsWith(".d.ts")) {
      const message = "工程不支持 .d.ts 声明文件；请把工程内类型放在 .ts 文件中，依赖类型使用宿主提供的声明";
      diagnostics.push({ code: "UI_PROJECT", message, file: path });
      continue;
    }
    checkModule(sourceFile(path), { ts, project, modules: input.capabilities.modules ?? [], needs, diagnostics });
    const { script, sourceMap } = emitter.emit(path, text);
    scripts[path] = script;
    sourceMaps[path] = JSON.parse(sourceMap);
    yield;
  }
  emitter.finish();

  const assetPaths = [...needs.assetPaths].sort();
  if (diagnostics.length > 0) return { diagnostics: [...diagnostics, ...demands], assetPaths };
  return {
    diagnostics,
    demands,
    assetPaths,
    artifact: createArtifact(input, project, { scripts, sourceMaps, needs }),
  };
}

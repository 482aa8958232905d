/*
 * Runs compiles and type queries, and keeps the caches of the last compile for the next. A compile
 * is a generator of steps: `compile` finishes them in one go, while the instance sends them
 * through a queue and rests between the pieces. The queue matters because all compiles of a state
 * share one set of caches. The artifact's version is added at the end, when the steps are done.
 */
import { artifactContent, type UIProject } from "@ostrel/loom-ui";
import { createSerialQueue } from "@/core/shared/async";
import { compileProject, type CompileMemory, type UnsignedResult } from "./compileProject";
import { deepNesting, isStackOverflow } from "./deepNesting";
import type { CompilerLibrary } from "./loadTypeScript";
import { createProgramCache } from "./programCache";
import { describeProjectTypes } from "./queries/hostTypes";
import { readModuleTypes } from "./queries/moduleTypes";
import { locateProjectExports, type ReferenceMode } from "./queries/projectExports";
import { finish, finishInPieces, type Steps } from "./steps";
import type { TypeScript, UICompileInput, UICompileResult, VirtualFiles } from "./types";

/** Compiles one project after another, and keeps what the next compile can use again. */
export function createCompilerState(ts: TypeScript, typeLibrary: VirtualFiles) {
  // Undefined before the first compile, after a reset and after a compile that threw. It holds one
  // environment at a time: going from A to B and back to A starts with empty caches both times.
  let state: (CompileMemory & { environment: string }) | undefined;

  /** Everything but the project that a result depends on. */
  function environmentOf({ definition, surface, capabilities }: UICompileInput): string {
    // `source` and `typeFiles` are taken out, so a change in them alone keeps the caches. An
    // unregistered surface counts as an empty contract.
    const { source: _source, typeFiles: _typeFiles, ...contract } = definition.surfaces[surface]?.project ?? {};
    return JSON.stringify([definition.id, definition.version, definition.module, surface, contract, capabilities]);
  }

  // The body of a generator first runs when its steps are taken. So `state` is looked up when the
  // queue reaches this compile, not when the compile is requested.
  function* compileInSteps(input: UICompileInput): Steps<UnsignedResult> {
    const environment = environmentOf(input);
    if (state?.environment !== environment) {
      const programs = createProgramCache(ts);
      state = { environment, programs, emitted: new Map(), bindings: new Map(), demands: new Map() };
    }
    try {
      return yield* compileProject(ts, input, typeLibrary, state);
    } catch (error) {
      // A compile that threw may have stopped halfway through filling the caches, so the next one
      // gets new ones. This also holds when the error becomes a diagnostic below.
      state = undefined;
      if (isStackOverflow(error)) return { diagnostics: [deepNesting(ts, input.project.files)] };
      throw error;
    }
  }

  return {
    compileInSteps,
    // Runs without the queue and without rests, so the result is there when the call returns.
    compile: (input: UICompileInput) => finish(compileInSteps(input)),
    reset(): void {
      state = undefined;
    },
    getStats: () => ({
      ...(state?.programs.getStats() ?? { programs: 0, sourceFiles: 0, parsedFiles: 0, programBuilds: 0 }),
      emittedFiles: state?.emitted.size ?? 0,
    }),
  };
}

type Rest = () => Promise<void>;

/**
 * Creates a compiler with its own caches. It answers one request after another. Between pieces of its work it awaits
 * `breathe`, so that the app can do something else.
 */
export function createCompilerInstance({ ts, typeLibrary }: CompilerLibrary, breathe: Rest = async () => undefined) {
  const state = createCompilerState(ts, typeLibrary);
  const queue = createSerialQueue<"compiler">();
  // Compiles and queries share one key, so a query waits for a compile that was requested before
  // it.
  const inTurn = <Result>(steps: Steps<Result>, rest = breathe) => queue("compiler", () => finishInPieces(steps, rest));
  return {
    /** Problems of the project are diagnostics of the result. `digest` gives the artifact its version. */
    async compileClientProject(
      input: UICompileInput,
      digest: (text: string) => Promise<string>,
      checkWanted: () => void = () => undefined,
    ): Promise<UICompileResult> {
      // A throw in `checkWanted` rejects the rest, so a caller can give up between two pieces of
      // work.
      const rest = () => breathe().then(checkWanted);
      const { artifact, ...result } = await inTurn(state.compileInSteps(input), rest);
      if (!artifact) return result;
      try {
        return { ...result, artifact: { ...artifact, version: await digest(artifactContent(artifact)) } };
      } catch (error) {
        // The caller gets the error of `digest`, and the next compile starts without caches.
        state.reset();
        throw error;
      }
    },
    describeProjectTypes: (hostSource: string, names?: string | string[]) =>
      describeProjectTypes(ts, hostSource, names),
    locateProjectExports: (project: UIProject, names: string[], mode?: ReferenceMode) =>
      inTurn(locateProjectExports(ts, project, names, mode)),
    // An extra file replaces the library's file of the same path, for this query only.
    readModuleTypes: (module: string, extraFiles: VirtualFiles = {}, paths?: string[], exports?: string[]) =>
      inTurn(readModuleTypes(ts, { ...typeLibrary, ...extraFiles }, module, paths, exports)),
    resetClientCompiler: state.reset,
  };
}

export type Compiler = ReturnType<typeof createCompilerInstance>;

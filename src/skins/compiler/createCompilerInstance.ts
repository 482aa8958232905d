import { artifactContent } from "@ostrel/loom-ui";
import { compileProject, type CompileMemory, type UnsignedResult } from "./compileProject";
import { deepNesting, isStackOverflow } from "./deepNesting";
import type { CompilerLibrary } from "./loadTypeScript";
import { createProgramCache } from "./programCache";
import { createTypeQueries } from "./typeQueries";
import type { TypeScript, UICompileInput, UICompileResult, VirtualFiles } from "./types";

/** Compiles one project after another, and keeps what the next compile can use again. */
export function createCompilerState(ts: TypeScript, typeLibrary: VirtualFiles) {
  let state: (CompileMemory & { environment: string }) | undefined;

  /** Everything but the project that a result depends on. */
  function environmentOf({ definition, surface, capabilities }: UICompileInput): string {
    const { source: _source, typeFiles: _typeFiles, ...contract } = definition.surfaces[surface]?.project ?? {};
    return JSON.stringify([definition.id, definition.version, definition.module, surface, contract, capabilities]);
  }

  return {
    compile(input: UICompileInput): UnsignedResult {
      const environment = environmentOf(input);
      if (state?.environment !== environment) {
        const programs = createProgramCache(ts);
        state = { environment, programs, emitted: new Map(), bindings: new Map(), demands: new Map() };
      }
      try {
        return compileProject(ts, input, typeLibrary, state);
      } catch (error) {
        state = undefined;
        if (isStackOverflow(error)) return { diagnostics: [deepNesting(ts, input.project.files)] };
        throw error;
      }
    },
    reset(): void {
      state = undefined;
    },
    getStats: () => ({
      ...(state?.programs.getStats() ?? { programs: 0, sourceFiles: 0, parsedFiles: 0, programBuilds: 0 }),
      emittedFiles: state?.emitted.size ?? 0,
    }),
  };
}

/** A compiler of its own, with its own caches. */
export function createCompilerInstance({ ts, typeLibrary }: CompilerLibrary) {
  const state = createCompilerState(ts, typeLibrary);
  return {
    /** Problems of the project are diagnostics of the result. `digest` gives the artifact its version. */
    async compileClientProject(
      input: UICompileInput,
      digest: (text: string) => Promise<string>,
    ): Promise<UICompileResult> {
      const { artifact, ...result } = state.compile(input);
      if (!artifact) return result;
      try {
        return { ...result, artifact: { ...artifact, version: await digest(artifactContent(artifact)) } };
      } catch (error) {
        state.reset();
        throw error;
      }
    },
    ...createTypeQueries(ts, typeLibrary),
    resetClientCompiler: state.reset,
  };
}

export type Compiler = ReturnType<typeof createCompilerInstance>;

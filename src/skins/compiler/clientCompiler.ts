import { systemClock } from "@/platform/clock";
import { sessionStore } from "@/session/state";
import type { Compiler } from "./createCompilerInstance";
import { loadTypeScript, type CompilerLibrary } from "./loadTypeScript";
import type { UICompileInput } from "./types";

type Lifetime = {
  /** How long the caller keeps the result. The compiler itself forgets results at once. */
  owner?: AbortSignal;
  signal?: AbortSignal;
};

const LONGEST_FRAME = 100;

const checkWanted = (signal?: AbortSignal) => {
  if (signal?.aborted) throw new Error("UI_CANCELLED");
};

/**
 * Waits until the screen has shown that a compile is running, because the compile then takes most of the app's one
 * thread.
 */
const screenHasPainted = () =>
  new Promise<void>((resolve) => {
    systemClock.requestFrame(() => systemClock.setTimeout(resolve, 0));
    // The system draws no frames while the app is in the background.
    systemClock.setTimeout(resolve, LONGEST_FRAME);
  });

/** Lets the app do its other work between two pieces of a compile. */
const breathe = () => new Promise<void>((resolve) => systemClock.setTimeout(resolve, 0));

let compiler: Compiler | undefined;

async function startCompiler(signal?: AbortSignal): Promise<Compiler> {
  await screenHasPainted();
  checkWanted(signal);
  if (compiler) return compiler;
  const { createCompilerInstance } = await import("./createCompilerInstance");
  // In the browser, the library has to be fetched first.
  const library = await (loadTypeScript() as CompilerLibrary | Promise<CompilerLibrary>);
  await breathe();
  checkWanted(signal);
  return (compiler ??= createCompilerInstance(library, breathe));
}

/** The app's one compiler of skins. The first call loads it. */
export const clientCompiler = {
  async compileClientProject(
    input: UICompileInput,
    digest: (text: string) => Promise<string>,
    { signal }: Lifetime = {},
  ) {
    return (await startCompiler(signal)).compileClientProject(input, digest, () => checkWanted(signal));
  },
  describeProjectTypes: async (...query: Parameters<Compiler["describeProjectTypes"]>) =>
    (await startCompiler()).describeProjectTypes(...query),
  locateProjectExports: async (...query: Parameters<Compiler["locateProjectExports"]>) =>
    (await startCompiler()).locateProjectExports(...query),
  readModuleTypes: async (...query: Parameters<Compiler["readModuleTypes"]>) =>
    (await startCompiler()).readModuleTypes(...query),
  resetClientCompiler(): void {
    compiler?.resetClientCompiler();
  },
};

// The next user must not get anything that the compiler has kept from this user's skins.
sessionStore.subscribe(({ userId }, previous) => {
  if (userId !== previous.userId) clientCompiler.resetClientCompiler();
});

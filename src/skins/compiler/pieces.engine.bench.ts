import { readFileSync } from "node:fs";
import { join } from "node:path";
import { chatDefinition } from "@/slots/runtime/chatDefinition";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { capabilitiesOf } from "./compiler.testing";
import { createCompilerState } from "./createCompilerInstance";
import { readModuleTypes } from "./queries/moduleTypes";
import type { Steps } from "./steps";
import type { TypeScript, VirtualFiles } from "./types";

const ROUNDS = 4;

const readGenerated = (name: string) => readFileSync(join(__dirname, name), "utf8");

/**
 * Evaluates the compiler's library. Not with `require`: tsx would also search the module for its exports, and the
 * measured time would grow.
 */
function loadLibrary(): TypeScript {
  const module = { exports: {} };
  new Function("module", "exports", readGenerated("typescript.generated.script"))(module, module.exports);
  return module.exports as TypeScript;
}

/** The best time of each step over all rounds, which all take the same steps. */
function timesOf(start: () => Steps<unknown>): number[] {
  const best: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const steps = start();
    for (let place = 0, isDone = false; !isDone; place++) {
      const begin = performance.now();
      isDone = steps.next().done === true;
      best[place] = Math.min(best[place] ?? Infinity, performance.now() - begin);
    }
  }
  return best;
}

/**
 * Measures the compiler's longest pieces of work, during which a phone does nothing else, against a skin's whole first
 * compile.
 */
export default function bench(): Promise<void> {
  const begin = performance.now();
  const ts = loadLibrary();
  const loading = performance.now() - begin;
  const typeLibrary = JSON.parse(readGenerated("typeLibrary.generated.json")) as VirtualFiles;

  const capabilities = capabilitiesOf(chatDefinition);
  const input = { definition: chatDefinition, surface: "chat", project: presentationSource, capabilities };
  const compile = timesOf(() => createCompilerState(ts, typeLibrary).compileInSteps(input));
  const question = timesOf(() => readModuleTypes(ts, typeLibrary, "react-native", [], ["View", "FlatList"]));

  const whole = compile.reduce((sum, time) => sum + time, 0);
  const report = (name: string, piece: number) =>
    console.log(`bench ${name} ${(piece / whole).toFixed(3)} budget 0.125`);
  report("engine-compiler-loads", loading);
  report("engine-skin-piece", Math.max(...compile));
  report("engine-types-piece", Math.max(...question));
  return Promise.resolve();
}

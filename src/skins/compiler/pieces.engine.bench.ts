import { chatDefinition } from "@/slots/runtime/chatDefinition";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { capabilitiesOf } from "./compiler.testing";
import { createCompilerState } from "./createCompilerInstance";
import { loadTypeScript } from "./loadTypeScript";

const ROUNDS = 4;

/** The longest piece of a skin's first compile, in which a phone does nothing else, against the whole. */
export default function bench(): Promise<void> {
  const { ts, typeLibrary } = loadTypeScript();
  const capabilities = capabilitiesOf(chatDefinition);
  const input = { definition: chatDefinition, surface: "chat", project: presentationSource, capabilities };
  /** The best time of each step, in their order: all rounds take the same. */
  const best: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const steps = createCompilerState(ts, typeLibrary).compileInSteps(input);
    for (let place = 0, isDone = false; !isDone; place++) {
      const start = performance.now();
      isDone = steps.next().done === true;
      best[place] = Math.min(best[place] ?? Infinity, performance.now() - start);
    }
  }
  const whole = best.reduce((sum, time) => sum + time, 0);
  console.log(`bench engine-skin-piece ${(Math.max(...best) / whole).toFixed(3)} budget 0.125`);
  return Promise.resolve();
}

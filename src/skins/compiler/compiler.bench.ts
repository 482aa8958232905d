import { chatDefinition } from "@/slots/runtime/chatDefinition";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { capabilitiesOf } from "./compiler.testing";
import { createCompilerState } from "./createCompilerInstance";
import { loadTypeScript } from "./loadTypeScript";
import { createProgramCache } from "./programCache";
import { finish } from "./steps";
import { validateProject } from "./validateProject";
import { createVirtualProject } from "./virtualProject";

function measure(job: () => void): number {
  const start = performance.now();
  job();
  return performance.now() - start;
}

const smallest = (times: number[]) => Math.min(...times);

/** A first compile against the type checker alone, and a compile after one changed line against the first. */
export default async function bench(): Promise<void> {
  const { ts, typeLibrary } = loadTypeScript();
  const input = {
    definition: chatDefinition,
    surface: "chat",
    project: presentationSource,
    capabilities: capabilitiesOf(chatDefinition),
  };
  const project = validateProject(input);
  if ("code" in project) throw new Error(project.message);
  const { sources, library, hostModule } = createVirtualProject(project, chatDefinition.module, typeLibrary, []);

  const [alone, first, second]: number[][] = [[], [], []];
  // The first round warms the engine up.
  for (let round = 0; round < 4; round++) {
    const checked = measure(() => {
      ts.getPreEmitDiagnostics(finish(createProgramCache(ts).build(sources, library, hostModule)));
    });
    const { compile } = createCompilerState(ts, typeLibrary);
    const whole = measure(() => compile(input));
    const files = { ...presentationSource.files };
    files["Notice.tsx"] += `// ${round}\n`;
    const again = measure(() => compile({ ...input, project: { ...presentationSource, files } }));
    if (round === 0) continue;
    alone!.push(checked);
    first!.push(whole);
    second!.push(again);
  }
  console.log(`bench skin-compile ${(smallest(first!) / smallest(alone!)).toFixed(2)} budget 1.5`);
  console.log(`bench skin-recompile ${(smallest(second!) / smallest(first!)).toFixed(2)} budget 0.2`);
}

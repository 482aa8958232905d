/*
 * Compiles the built-in look with the real compiler and checks both outcomes: clean source gives
 * an artifact without diagnostics, and a type error gives its exact place and no artifact.
 */
import { createHash } from "node:crypto";
import { chatDefinition } from "@/presentation/runtime/chatDefinition";
import { presentationSource } from "@/presentation/runtime/presentationSource.generated";
import { createCompilerInstance } from "./createCompilerInstance";
import { capabilitiesOf, places } from "./testing";

/**
 * The compiler is handed its hash function. SHA-256 in hex has 64 digits, the form expected of the
 * version below.
 */
const digest = async (text: string) => createHash("sha256").update(text).digest("hex");

it("compiles the built-in look, and says where a changed copy is wrong", async () => {
  const { compileClientProject } = createCompilerInstance();
  const compile = (files: Record<string, string>) =>
    compileClientProject(
      {
        definition: chatDefinition,
        surface: "chat",
        project: { ...presentationSource, files },
        capabilities: capabilitiesOf(chatDefinition),
      },
      digest,
    );
  const { files } = presentationSource;
  const { diagnostics, artifact } = await compile(files);
  expect(diagnostics).toEqual([]);
  expect(artifact?.version).toMatch(/^[0-9a-f]{64}$/);

  // "const " takes six characters, so the error at `size` is in column 7. The line depends on the
  // file's length and stays open.
  const wrong = await compile({ ...files, "Notice.tsx": `${files["Notice.tsx"]}const size: number = "12";\n` });
  expect(places(wrong.diagnostics)).toEqual([expect.stringMatching(/^TS2322 Notice\.tsx \d+:7$/)]);
  expect(wrong.artifact).toBeUndefined();
});

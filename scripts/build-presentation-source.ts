import { readdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";

const folder = join(__dirname, "../src/slots/builtin");
export const target = join(__dirname, "../src/slots/runtime/presentationSource.generated.ts");

/** The built-in look as a skin project: new skins start from a copy of it, and the compiler reads its types. */
export async function buildPresentationSource(): Promise<string> {
  const names = (await readdir(folder)).filter((name) => !name.includes(".test.")).sort();
  const texts = await Promise.all(names.map((name) => readFile(join(folder, name), "utf8")));
  const files = {
    ...Object.fromEntries(names.map((name, index) => [name, texts[index]])),
    "ostrel-skin-format.json": '{"format":5}',
  };
  return `// Made from src/slots/builtin by "npm run generate:presentation".
export const presentationSource: { entry: string; files: Record<string, string> } = ${JSON.stringify({ entry: "index.tsx", files }, null, 2)};
`;
}

if (require.main === module) {
  void buildPresentationSource().then((text) => writeFile(target, text));
}

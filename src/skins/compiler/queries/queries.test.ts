/*
 * Checks the three queries through a compiler instance, with the real TypeScript library behind
 * it. Small inline sources pin down the exact text and line ranges, while installed packages such
 * as expo-blur show that the queries cope with real declarations. The last cases fix the wording
 * of the errors.
 */
import { createCompilerInstance } from "../createCompilerInstance";
import { loadTypeScript } from "../loadTypeScript";

const { describeProjectTypes, locateProjectExports, readModuleTypes } = createCompilerInstance(loadTypeScript());

it("cuts the host's types down to what some names need", () => {
  const source = `import type { A } from "a";\n\n/** One. */\nexport interface One { two: Two }\n\nexport type Two = Three[];\n\ntype Three = A;\n\ntype Four = One;`;
  expect(describeProjectTypes(source)).toBe(source);
  // `One` uses `Two`, which uses `Three`. `Four` uses `One` but isn't used by it, so it alone
  // goes.
  expect(describeProjectTypes(source, "One")).toBe(source.replace("\n\ntype Four = One;", ""));
  // A name that the host doesn't declare is passed over without an error.
  expect(describeProjectTypes(source, ["Two", "Missing"])).not.toContain("One");
  expect(describeProjectTypes(source, [])).toBe('import type { A } from "a";');
});

it("finds where exports are written, and what they use", async () => {
  const files = {
    "index.tsx": `import { helper } from "./helper";\nimport { Text } from "react-native";\nconst size = 4;\n\n/**\n * Draws.\n */\nexport function Panel() {\n  return helper(size, Text);\n}\nexport { Card as Other } from "./card";\nexport type Shape = {};`,
    "helper.ts": `import { deep } from "./deep";\n\nexport const helper = (...all: unknown[]) => deep;`,
    "deep.ts": `export const deep = 1;`,
    "card.tsx": `export const Card = () => null;`,
  };
  const locate = (mode?: boolean | "transitive") =>
    locateProjectExports({ entry: "index.tsx", files }, ["Panel", "Other", "Shape", "missing"], mode);
  const source = { path: "index.tsx", offset: 5, limit: 6 };
  const card = { path: "card.tsx", offset: 1, limit: 1 };
  // `Other` leads through the re-export to "card.tsx", and `Shape` is a type, so it has no source.
  expect(await locate()).toEqual({ Panel: { source }, Other: { source: card }, Shape: {}, missing: {} });

  const line = (path: string, offset: number) => ({ path, offset, limit: 1 });
  // The references keep the order of use in the body: `helper` first, then `size`. `Text` comes
  // from a package and adds none.
  expect((await locate(true)).Panel).toEqual({ source, references: [line("helper.ts", 3), line("index.tsx", 3)] });
  const all = await locate("transitive");
  // The order of the walk doesn't matter here, so the places are compared in any order.
  expect(all.Panel?.references).toEqual(
    expect.arrayContaining([
      line("index.tsx", 1),
      line("index.tsx", 2),
      line("index.tsx", 3),
      line("helper.ts", 1),
      line("helper.ts", 3),
      line("deep.ts", 1),
    ]),
  );
  expect(all.Other).toEqual({ source: card, references: [line("index.tsx", 11)] });
});

it("reads what a package declares, whole or by export", async () => {
  expect((await readModuleTypes("react")).entry).toBe("index.d.ts");
  expect(
    Object.keys((await readModuleTypes("react-native", {}, ["types_generated/Libraries/Text/Text.d.ts"])).files),
  ).toHaveLength(1);

  const { files } = await readModuleTypes("expo-blur", {}, [], ["BlurView"]);
  const text = Object.values(files).join("\n");
  expect(text).toContain("class BlurView");
  expect(text).toContain("BlurViewProps =");
  expect(text).toContain("BlurTint =");

  // `Props` is unwrapped from `Readonly` and taken at depth 0, so `Other` is included at depth 1
  // and `Far`, at depth 2, is only listed. `Other` was mentioned at depth 2 before that, but must
  // not appear among the references.
  const own = {
    "/node_modules/@s/p/index.d.ts":
      "type Props = { a: Other };\ntype Other = { b: Far };\ntype Far = 1;\nexport declare const P: (props: Readonly<Props>) => null;",
  };
  expect(await readModuleTypes("@s/p", own, [], ["P"])).toEqual({
    entry: "index.d.ts",
    files: {
      "index.d.ts":
        "type Props = { a: Other };\n\ntype Other = { b: Far };\n\nexport declare const P: (props: Readonly<Props>) => null;",
    },
    references: [{ name: "Far", path: "index.d.ts" }],
  });
});

// In order: a package without types, exports together with paths, a path that leaves the package,
// and an export that doesn't exist.
it.each<[Parameters<typeof readModuleTypes>, string]>([
  [["nowhere"], "UI_TYPES: 安装包未提供此模块的类型入口。"],
  [["react", {}, ["index.d.ts"], ["memo"]], "UI_TYPES: exports 与 paths 不能同时提供。"],
  [["react", {}, ["../x.d.ts"]], "UI_TYPES: 声明文件 ../x.d.ts 不存在；请使用包入口中引用的相对包路径。"],
  [["expo-blur", {}, [], ["Nothing"]], "UI_TYPES: 模块未导出 Nothing，请检查原语目录。"],
])("says why it has no answer: %j", async (query, message) => {
  await expect(readModuleTypes(...query)).rejects.toThrow(message);
});

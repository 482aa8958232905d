/*
 * Puts small in-memory projects through the compiler and pins down the exact diagnostics that come
 * back, written as code, file and, where there is one, line and column. Most tests share one
 * compile state that is set up on load, so each case also runs on what the cases before it left
 * behind. The test of rests builds an instance of its own, because it starts two compiles at once.
 * The last test resets the shared state first, since it compares counts of work done.
 */
import { inputOf, places } from "./compiler.testing";
import { createCompilerInstance, createCompilerState } from "./createCompilerInstance";
import { loadTypeScript } from "./loadTypeScript";
import type { UICompileInput } from "./types";

const { ts, typeLibrary } = loadTypeScript();
const { compile, getStats, reset } = createCompilerState(ts, typeLibrary);

const plain = "export const a = 1;";
/**
 * A complete entry that the compiler accepts. Cases that need a bad one change a single part, such
 * as a height of 1.5.
 */
const image = { contentRef: "x", sha256: "a".repeat(64), mimeType: "image/png", width: 1, height: 1 };
const manifest = (files: object, discarded: string[] = []) => JSON.stringify({ files, discarded });

describe("a project that can't be looked at", () => {
  const contractless = { ...inputOf({}), surface: "other" };
  const onWindows = inputOf({ "index.tsx": plain });
  onWindows.capabilities.platform = "windows";
  const withManifest = (text: string) => inputOf({ "index.tsx": plain, "loom-assets.json": text });

  // Each row expects one refusal of the whole project. The seven paths in the list each break a
  // different rule for names, and get the same message as a missing entry. The file of 500,000
  // newlines exceeds a limit of 1,000,000 characters, which fits a count of escaped text, where a
  // newline takes two characters. Rows are titled by index, as the inputs are too large to print.
  it.each<[input: UICompileInput, code: string, message: string]>([
    [contractless, "UI_PROJECT", "该入口不接受展示工程"],
    [inputOf({}, { exports: { A: "A" }, nodes: {} }), "UI_NODE", "受控工程必须为每个导出声明 nodes"],
    [inputOf({}, { styleExports: [] }), "UI_NODE", "styleExports 必须引用"],
    [onWindows, "UI_SDK", "客户端协议或宿主契约不兼容"],
    [inputOf([] as unknown as Record<string, string>), "UI_PROJECT", "提供 entry 与 files 文件映射"],
    [withManifest("{"), "UI_ASSET", "宿主素材目录无效"],
    [withManifest(manifest({ "assets/icons/a.png": image })), "UI_ASSET", "宿主素材目录无效"],
    [withManifest(manifest({ "assets/a.png": { ...image, height: 1.5 } })), "UI_ASSET", "宿主素材目录无效"],
    [inputOf({ "other.tsx": plain }), "UI_PROJECT", "入口必须存在"],
    ...["./a.ts", "a//b.ts", "/a.ts", "../a.ts", "a.TS", "a.js", "a b.ts"].map(
      (path): [UICompileInput, string, string] => [
        inputOf({ "index.tsx": plain, [path]: plain }),
        "UI_PROJECT",
        "入口必须存在",
      ],
    ),
    [inputOf({ "index.tsx": "\n".repeat(500_000) }), "UI_PROJECT", "不能超过 1000000 字符"],
    [inputOf({ "index.tsx": plain, "__check__.tsx": "" }), "UI_PROJECT", "编译器保留路径"],
  ])("%#", (input, code, message) => {
    // The list must hold this one diagnostic, without a file or line, and an artifact beside it
    // would fail the comparison.
    expect(compile(input)).toEqual({ diagnostics: [{ code, message: expect.stringContaining(message) }] });
  });
});

it.each<[text: string, found: string[]]>([
  ['import { View } from "react-native";\nexport const a = <View style={{ flx: 1 }} />;', ["TS2353 index.tsx 2:33"]],
  ["export const a = <div />;", ["TS2339 index.tsx 1:18"]],
  ['import { Path } from "react-native-svg";', ["UI_IMPORT index.tsx"]],
  ['import type { PathProps } from "react-native-svg";', []],
  [
    'import "./missing"; import type { A } from "./gone";',
    ["TS2307 index.tsx 1:44", "UI_IMPORT index.tsx", "UI_IMPORT index.tsx"],
  ],
  ['import RN, { Text } from "react-native";', ["UI_VIEWPORT index.tsx 1:1", "UI_PRESENTATION index.tsx 1:1"]],
  [
    'import { Text, Dimensions as D } from "react-native"; export { useWindowDimensions } from "react-native";',
    [
      "UI_VIEWPORT index.tsx 1:16",
      "UI_VIEWPORT index.tsx 1:64",
      "UI_PRESENTATION index.tsx 1:16",
      "UI_PRESENTATION index.tsx 1:64",
    ],
  ],
  [
    'export * from "react-native"; import type { Dimensions } from "react-native";',
    ["UI_VIEWPORT index.tsx 1:1", "UI_PRESENTATION index.tsx 1:1"],
  ],
  [
    'require("./assets/a.png").width.toFixed(); require("./assets/b.png"); require("./assets/c.png"); export {};',
    ["UI_ASSET index.tsx 1:44", "UI_ASSET index.tsx 1:71"],
  ],
  [
    'require("react"); require("assets/a.png"); require("./assets/a.PNG"); export {};',
    ["UI_IMPORT index.tsx 1:1", "UI_IMPORT index.tsx 1:19", "UI_IMPORT index.tsx 1:44"],
  ],
  ['export const load = () => import("react");', ["UI_IMPORT index.tsx"]],
  ['import fs = require("react"); export { fs };', ["UI_PRESENTATION index.tsx 1:1", "UI_IMPORT index.tsx"]],
  ["// @ts-ignore\nexport const a: string = 1;", ["UI_TYPE_DIRECTIVE index.tsx"]],
  ["/* @ts-ignore */ export const a = 1;", ["UI_TYPE_DIRECTIVE index.tsx"]],
  ["export const a = '/* @ts-ignore */';", []],
  ["export const a = new Intl.PluralRules();", ["UI_PRESENTATION index.tsx 1:22"]],
  ["export const a = async (b: number, ...[c]: number[]) => b + c!;", ["UI_ENGINE index.tsx 1:36"]],
  ["export const a = (b: number, ...[c]: number[]) => b + c!;", []],
  ["for (let i = 0, f = () => i; i < 2; i++) f(); export {};", ["UI_ENGINE index.tsx 1:6"]],
])("names the one place that its author must change: %s", (text, found) => {
  // The same catalogue serves every row: a.png is present, b.png was discarded and c.png is
  // unknown. So the row that requires all three expects findings at columns 44 and 71, but none
  // for the first call.
  const assets = manifest({ "assets/a.png": image }, ["assets/b.png"]);
  const { diagnostics, artifact } = compile(inputOf({ "index.tsx": text, "loom-assets.json": assets }));
  expect(places(diagnostics)).toEqual(found);
  // An artifact exists exactly when nothing was found.
  expect(Boolean(artifact)).toBe(found.length === 0);
});

// Ten thousand levels are enough to exhaust the stack of a recursive walk, and each row nests a
// different kind of syntax. Only the chain of calls is expected with a position: column 23 is the
// first "abs".
it.each<[name: string, text: string, found: string]>([
  ["brackets", `export const a = ${"(".repeat(10_000)}1${")".repeat(10_000)};`, "UI_PROJECT deep.tsx"],
  ["elements", `export const a = ${"<>".repeat(10_000)}${"</>".repeat(10_000)};`, "UI_PROJECT deep.tsx"],
  ["branches", `export function a(b: number) { ${"if (b) b++; else ".repeat(10_000)} b--; }`, "UI_PROJECT deep.tsx"],
  ["calls", `export const a = Math${".abs(1)".repeat(10_000)};`, "UI_PROJECT deep.tsx 1:23"],
])("says so when no stack could hold a project: %s", (_name, text, found) => {
  const files = { "index.tsx": plain, "deep.tsx": text };
  expect(places(compile(inputOf(files)).diagnostics)).toEqual([found]);
  // The shared state must still compile a good project after it gave up on a deep one.
  expect(compile(inputOf({ "index.tsx": plain })).diagnostics).toEqual([]);
});

it("looks at every file of a project", () => {
  // Three files are broken in different ways and all three must be named, so the compiler may not
  // stop at the first.
  const files = { "index.tsx": plain, "a.json": "{", "b.d.ts": "", "loom-assets.json": "" };
  expect(places(compile(inputOf(files)).diagnostics)).toEqual([
    "UI_JSON a.json",
    "UI_PROJECT b.d.ts",
    "UI_JSON loom-assets.json",
  ]);
  // The contract asks for an export Panel that the entry lacks. The error appears in
  // __check__.tsx, the path that projects themselves may not use.
  const contract = { sdk: "export type Panel = (text: string) => null;", exports: { Panel: "Panel" } };
  expect(places(compile(inputOf({ "index.tsx": plain }, contract)).diagnostics)).toEqual([
    expect.stringMatching(/^TS2339 __check__\.tsx/),
  ]);
});

it("rests during a compile: one that ends there leaves the next one whole, and the next one waits for it", async () => {
  const { compileClientProject } = createCompilerInstance(loadTypeScript());
  const digest = async () => "version";
  let rests = 0;
  // Throwing from the rest callback abandons the compile midway.
  const leave = async () => {
    rests += 1;
    throw new Error("left");
  };
  const input = inputOf({ "index.tsx": plain });
  // Neither call is awaited yet, so the second is requested while the first is still under way.
  const left = compileClientProject(input, digest, leave);
  // The type error in this source tells its result apart from that of the abandoned compile.
  const next = compileClientProject(inputOf({ "index.tsx": `${plain} const b: string = 1;` }), digest, async () => {
    // One rest has been counted by now, so the first compile had already reached its rest and
    // thrown. If both ran interleaved, this could still be 0.
    expect(rests).toBe(1);
  });
  await expect(left).rejects.toThrow("left");
  expect(places((await next).diagnostics)).toEqual([expect.stringMatching(/^TS2322 index\.tsx/)]);
  // The input that was abandoned compiles completely on the third call, which passes no rest
  // callback.
  expect((await compileClientProject(input, digest)).artifact?.version).toBe("version");
});

it("does again only what has changed", () => {
  reset();
  const input = inputOf({ "index.tsx": 'export * from "./a";', "a.ts": plain });
  const first = compile(input);
  // The baseline covers all files parsed for the first compile, so the later checks hold whatever
  // their number is.
  const { parsedFiles } = getStats();
  expect(compile(input)).toEqual(first);
  // Still one build after two compiles: the identical input was answered without a new program.
  // The two emitted files are index.tsx and a.ts.
  expect(getStats()).toMatchObject({ programBuilds: 1, parsedFiles, emittedFiles: 2 });
  // A single added space changes the text of a.ts, which costs one more build but only one more
  // parsed file.
  compile({ ...input, project: { ...input.project, files: { ...input.project.files, "a.ts": `${plain} ` } } });
  expect(getStats()).toMatchObject({ programBuilds: 2, parsedFiles: parsedFiles + 1 });
  // The count is 1 here and not 3, because different capabilities make the state start over.
  compile({ ...input, capabilities: { ...input.capabilities, fonts: ["New"] } });
  expect(getStats()).toMatchObject({ programBuilds: 1 });
});

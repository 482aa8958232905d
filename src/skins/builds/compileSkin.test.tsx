import { files } from "@/platform/files";
import { sessionStore } from "@/session/state";
import { runtimeOptions } from "@/slots/runtime";
import { clientCompiler, type UICompileResult } from "../compiler";
import { compileSkin } from "./compileSkin";
import { createResultCache } from "./resultCache";
import { skinCompiledStorage } from "./skinBuilds";

const mockFonts: string[] = [];
jest.mock("expo-font", () => ({ isLoaded: (font: string) => mockFonts.includes(font) }));

const marker = { "ostrel-skin-format.json": '{"format":5}' };
const project = (notice: string) => ({ entry: "index.tsx", files: { "index.tsx": notice, ...marker } });

/** Stands for the compiler: what it makes is whole, and told apart by its source. */
const compiler = jest.spyOn(clientCompiler, "compileClientProject").mockImplementation(async (input, digest) => {
  const { entry, files: sources } = input.project;
  if (sources[entry] === "wrong") return { diagnostics: [{ code: "TS1", message: "wrong" }], assetPaths: [] };
  const { handMadeSkin } = jest.requireActual<typeof import("@ostrel/loom-ui/testing")>("@ostrel/loom-ui/testing");
  const artifact = await handMadeSkin({ definition: runtimeOptions.definition, digest }, sources);
  return { diagnostics: [], assetPaths: [], artifact };
});

const builds = files.join(files.cache, "skin-builds");
const compile = (skinId: string, source: string, signal?: AbortSignal) =>
  compileSkin(skinId, JSON.stringify(project(source)), true, { signal });
const versionOf = ({ artifact }: UICompileResult) => artifact?.version;
/** A new session of the same user: what was in memory is gone. */
const restart = () => {
  sessionStore.setState({ userId: null });
  sessionStore.setState({ userId: "7" });
};

beforeEach(async () => {
  for (const level of ["info", "error"] as const) jest.spyOn(console, level).mockImplementation();
  await files.delete(builds);
  restart();
  compiler.mockClear();
});

test("a skin is compiled once, for all who ask and for every later start", async () => {
  const [one, other] = await Promise.all([compile("1", "a"), compile("1", "a")]);
  expect([versionOf(one), compiler.mock.calls.length]).toEqual([versionOf(other), 1]);
  restart();
  expect(versionOf(await compile("1", "a"))).toBe(versionOf(one));
  expect(compiler).toHaveBeenCalledTimes(1);

  // A failed build leaves the last good one in place.
  expect((await compile("1", "wrong")).artifact).toBeUndefined();
  restart();
  await compile("1", "a");
  expect(compiler).toHaveBeenCalledTimes(2);
});

test.each([
  ["damaged", (text: string) => text.slice(0, -5)],
  ["changed", (text: string) => text.replace(String.raw`exports`, "exportz")],
  ["of another source", (text: string) => text.replace('"identity":"', '"identity":"0')],
])("a build that is %s is made anew", async (_, damage) => {
  await compile("1", "exports.a = 1");
  const text = await skinCompiledStorage.read("7", "1");
  await skinCompiledStorage.write("7", "1", damage(text!));
  restart();
  expect((await compile("1", "exports.a = 1")).artifact).toBeDefined();
  expect(compiler).toHaveBeenCalledTimes(2);
});

test("fonts that load meanwhile are in the result; another user hears nothing of it", async () => {
  compiler.mockImplementationOnce(async () => {
    mockFonts.push("Caveat_600SemiBold");
    return { diagnostics: [{ code: "TS1", message: "no such font" }] };
  });
  expect((await compile("1", "a")).artifact).toBeDefined();
  expect(compiler.mock.calls.map(([{ capabilities }]) => capabilities.fonts)).toEqual([[], ["Caveat_600SemiBold"]]);

  const late = compile("2", "b");
  sessionStore.setState({ userId: "8" });
  await expect(late).rejects.toThrow("UI_CANCELLED");
});

test("builds go with their skins", async () => {
  await Promise.all(["1", "a/b"].map((id) => compile(id, "a")));
  await files.writeText(files.join(builds, "7", "left.part"), "");
  await skinCompiledStorage.prune("7", ["a/b"]);
  expect(await files.list(files.join(builds, "7"))).toEqual(["a%2Fb.json"]);
});

test("what an editor compiles must keep its format marker", async () => {
  const text = JSON.stringify({ ...project("a"), files: { "index.tsx": "a" } });
  await expect(compileSkin("1", text, false)).rejects.toMatchObject({ diagnostics: [{ code: "UI_PROJECT_FORMAT" }] });
  expect((await compileSkin("1", "{}")).diagnostics).toMatchObject([{ code: "UI_PROJECT_FORMAT", line: 1 }]);
});

test("memory holds the latest results, as long as somebody needs them and not too much at once", () => {
  const cache = createResultCache();
  const result = (size = 1): UICompileResult => ({ diagnostics: [{ code: "", message: "x".repeat(size) }] });
  const kept = () => [..."abcdefghijk"].filter((key) => cache.get(key, undefined)).join("");
  for (const key of "abcdefgh") cache.set(key, result(), undefined);
  cache.get("a", undefined);
  cache.set("i", result(), undefined);
  expect(kept()).toBe("acdefghi");

  const [one, other] = [new AbortController(), new AbortController()];
  cache.set("j", result(), one.signal);
  cache.get("j", other.signal);
  one.abort();
  expect(cache.get("j", other.signal)).toBeDefined();
  other.abort();
  expect(cache.get("j", undefined)).toBeUndefined();
  cache.set("k", result(5_000_000), undefined);
  expect(kept()).toBe("");
});

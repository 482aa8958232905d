import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { parseSkinProject, skinIsCompatible, versionedSkinProject } from "./format";

const MARKER = "ostrel-skin-format.json";
const parse = (files: Record<string, string>, repair?: boolean | "repair") =>
  parseSkinProject(JSON.stringify({ entry: "my/look.tsx", files, extra: 1 }), repair);
const own = { "my/look.tsx": "export const theme = () => ({});" };

test.each([
  [undefined, 12],
  ['{"format":2}', 7],
  ['{"format":3}', 4],
])("a project of format %s gets what it lacks, and keeps what its author wrote", (marker, components) => {
  const files = { ...own, ...(marker && { [MARKER]: marker }), "ostrel-phone-v4/mine.ts": "export {};" };
  const { entry, files: upgraded } = parse(files);
  expect(entry).toBe("ostrel-foundation-v1/index.tsx");
  expect(upgraded[entry]).toContain('export * from "../ostrel-phone-v4-2/index";\n');
  const phone = upgraded["ostrel-phone-v4-2/index.tsx"]!;
  expect(phone).toContain('export * from "../my/look";\n');
  expect(phone.match(/^export \{/gm)).toHaveLength(components);
  for (const [, name] of phone.matchAll(/from "\.\/(\w+)"/g)) {
    expect(upgraded[`ostrel-phone-v4-2/${name}.tsx`]).toBe(presentationSource.files[`${name}.tsx`]);
  }
  expect(upgraded).toMatchObject({ ...own, [MARKER]: '{"format":5,"previousEntry":"my/look.tsx"}' });
});

test("the built-in look of an earlier format only gets the marker, and a current project stays as it is", () => {
  const { [MARKER]: _marker, ...files } = presentationSource.files;
  const text = JSON.stringify({ entry: presentationSource.entry, files });
  expect(parseSkinProject(text)).toEqual(presentationSource);
  const current = { ...own, [MARKER]: '{"format":5}' };
  expect(parse(current, false)).toEqual({ entry: "my/look.tsx", files: current });
});

test.each([
  [{ ...own }, false, "UI_PROJECT_FORMAT: format marker is required"],
  [{ ...own, [MARKER]: '{"format":2}' }, false, "UI_PROJECT_FORMAT: format marker is required"],
  [{ ...own, [MARKER]: '{"format":4}' }, false, "UI_PROJECT_FORMAT: format 5 marker is required"],
  [{ ...own, [MARKER]: '{"format":0}' }, true, "UI_PROJECT_FORMAT: unsupported format"],
  [{ ...own, [MARKER]: '{"format":9}' }, true, "UI_PROJECT_FORMAT: unsupported format"],
  [{ "my/look.tsx": 5 }, true, "UI_PROJECT: invalid project"],
])("%j is refused (repair %s)", (files, repair, message) => {
  expect(() => parse(files as Record<string, string>, repair)).toThrow(message);
});

test("a marker that makes no sense is left to the editor", () => {
  for (const marker of ['{"format":9}', "not JSON"]) {
    const files = { ...own, [MARKER]: marker };
    expect(parse(files, "repair").files).toEqual(files);
  }
});

test("a skin suits the version that it was proved with, unless this device knows better", () => {
  const project = { entry: "a", files: {} };
  const skin = { projectJson: versionedSkinProject(project, "v1", []), revision: "2", valid: true };
  const verdict = { revision: "2", presentationVersion: "v1", status: "invalid" } as const;
  expect(JSON.parse(skin.projectJson)).toMatchObject({ assetPaths: [], presentationVersion: "v1" });
  expect(skinIsCompatible(skin, undefined, "v1")).toBe(true);
  expect(skinIsCompatible(skin, verdict, "v1")).toBe(false);
  expect(skinIsCompatible(skin, { ...verdict, revision: "1" }, "v1")).toBe(true);
  expect(skinIsCompatible(skin, undefined, "v2")).toBe(false);
});

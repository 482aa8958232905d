/*
 * Builds compile requests for tests from a few source files, and turns the diagnostics that come
 * back into short strings that are easy to compare. The capabilities take their id and version
 * from the definition, so that the two agree in each request.
 */
import { UI_PROTOCOL_VERSION, type UICapabilities, type UIDefinition, type UIProjectContract } from "@ostrel/loom-ui";
import type { UICompileInput } from "./types";

/**
 * Each call makes a new object with new lists, so a test can push another module without changing
 * the input of other tests.
 */
export const capabilitiesOf = ({ id, version }: UIDefinition): UICapabilities => ({
  protocolVersion: UI_PROTOCOL_VERSION,
  definitionId: id,
  definitionVersion: version,
  platform: "android",
  runtimeVersion: "",
  nativeVersion: "",
  components: ["View", "Text"],
  fonts: [],
  styles: [],
  modules: ["react", "react-native", "react-native-svg", "expo-blur"],
  screenshot: false,
  preview: false,
});

/** A small project with a contract of its own. Its entry is "index.tsx". */
export function inputOf(files: Record<string, string>, contract: Partial<UIProjectContract> = {}): UICompileInput {
  // The contract is spread last, so a test's own `dependencies` replace the default list and
  // aren't added to it.
  const project = { sdk: "export {};", exports: {}, dependencies: ["react", "react-native"], ...contract };
  const definition = {
    id: "test",
    version: "1",
    module: "@test/host",
    components: {},
    surfaces: { test: { project } },
  };
  return {
    definition,
    surface: "test",
    project: { entry: "index.tsx", files },
    capabilities: capabilitiesOf(definition),
  };
}

/** Each diagnostic as a short text, such as "TS2322 index.tsx 3:7". */
export const places = (diagnostics: { code: string; file?: string; line?: number; column?: number }[]) =>
  diagnostics.map(({ code, file = "", line, column }) => `${code} ${file}${line ? ` ${line}:${column}` : ""}`.trim());

import { readFile } from "node:fs/promises";
import * as compilerVersion from "./build-compiler-version";
import * as presentationSource from "./build-presentation-source";

test.each([
  ["the built-in look", presentationSource.target, presentationSource.buildPresentationSource],
  ["the skin compiler's version", compilerVersion.target, compilerVersion.buildCompilerVersion],
])('%s is up to date; if not, run "npm run generate:presentation"', async (_, target, build) => {
  const isUpToDate = (await readFile(target, "utf8")) === (await build());
  expect(isUpToDate).toBe(true);
});

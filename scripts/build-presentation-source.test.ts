import { readFile } from "node:fs/promises";
import { buildPresentationSource, target } from "./build-presentation-source";

it('holds the built-in look as it is; if not, run "npm run generate:presentation"', async () => {
  const upToDate = (await readFile(target, "utf8")) === (await buildPresentationSource());
  expect(upToDate).toBe(true);
});

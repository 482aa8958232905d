const { mkdtempSync, rmSync } = require("node:fs");
const { tmpdir } = require("node:os");
const { join } = require("node:path");
const ensureTypeLibrary = require("./scripts/ensure-type-library");

/** One folder holds what all tests store on their devices, and goes with the run: workers have no end of their own. */
module.exports = () => {
  ensureTypeLibrary();
  const folder = mkdtempSync(join(tmpdir(), "ostrel-tests-"));
  process.env.OSTREL_TEST_DEVICES = folder;
  process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
};

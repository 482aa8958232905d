const { execFileSync } = require("node:child_process");
const { statSync } = require("node:fs");
const { join } = require("node:path");

const root = join(__dirname, "..");
const changed = (path) => statSync(join(root, path), { throwIfNoEntry: false })?.mtimeMs ?? 0;

/** Builds the declarations for checking skins again when the packages that they come from may have changed. */
module.exports = () => {
  const script = "scripts/build-type-library.ts";
  const made = changed("src/skins/compiler/typeLibrary.generated.json");
  if (made > changed("package-lock.json") && made > changed(script) && made > changed("packages/loom-ui/src/nodes.ts"))
    return;
  execFileSync(process.execPath, [require.resolve("tsx/cli"), script], { cwd: root, stdio: "inherit" });
};

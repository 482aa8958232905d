import { createHash } from "node:crypto";
import { globSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { version } from "typescript";
import ensureTypeLibrary from "./ensure-type-library";

const root = join(__dirname, "..");
export const target = join(root, "src/skins/project/compilerVersion.generated.ts");

/** Hashes everything that decides what the compiler makes of a skin. A new hash makes it compile all skins again. */
export function buildCompilerVersion(): string {
  ensureTypeLibrary();
  const patterns = ["src/skins/compiler/**/*.{ts,json}", "packages/loom-ui/src/{loaderScript,capabilities,guards}.ts"];
  const paths = globSync(patterns, { cwd: root })
    .filter((path) => !/\.(test|testing|bench)\./.test(path))
    .sort();
  const hash = createHash("sha256").update(version);
  for (const path of paths) hash.update(path).update(readFileSync(join(root, path)));
  return `// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "${hash.digest("hex")}";
`;
}

if (require.main === module) writeFileSync(target, buildCompilerVersion());

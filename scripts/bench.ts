import { spawnSync } from "node:child_process";
import { globSync } from "node:fs";
import { registerHooks } from "node:module";
import { resolve } from "node:path";

// As in the tests, `x.node.ts` takes the place of `x.ts`.
registerHooks({
  resolve(specifier, context, next) {
    if (!/^(\.|@\/)/.test(specifier) || specifier.endsWith(".node")) return next(specifier, context);
    try {
      return next(`${specifier}.node`, context);
    } catch {
      return next(specifier, context);
    }
  },
});

// Each file measures its own ratios and prints them as "bench <name> <ratio> budget <budget>". The files run one after
// the other, each in a process of its own: otherwise they would slow each other down and fill each other's memory.
// Files named `x.engine.bench.ts` run without Node's just-in-time compiler, because the phone's engine has none. `npm
// run bench -- scrolling phone` runs only files whose path contains one of these words.
async function main(): Promise<void> {
  const words = process.argv.slice(2);
  const files = globSync("{src,server,packages,e2e}/**/*.bench.ts").sort();
  const chosen = files.filter((path) => !words.length || words.some((word) => path.includes(word)));
  const isCompiled = !process.execArgv.includes("--jitless");
  if (chosen.length === 1 && isCompiled !== chosen[0]!.includes(".engine.")) {
    const { default: bench } = (await import(resolve(chosen[0]!))) as { default: () => Promise<void> };
    return bench();
  }
  for (const file of chosen) {
    const engine = file.includes(".engine.") ? ["--jitless"] : [];
    const { status } = spawnSync(process.execPath, [...engine, ...process.execArgv, process.argv[1]!, file], {
      stdio: "inherit",
    });
    if (status !== 0) process.exitCode = 1;
  }
}

void main();

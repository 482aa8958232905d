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

// Each file measures its own ratios and prints them as "bench <name> <ratio> budget <budget>". One after the other:
// side by side they would measure each other. `npm run bench -- scrolling phone` runs those whose path has such a word.
async function main(): Promise<void> {
  const words = process.argv.slice(2);
  const files = globSync("{src,server,packages,e2e}/**/*.bench.ts").sort();
  for (const file of files.filter((path) => !words.length || words.some((word) => path.includes(word)))) {
    const { default: bench } = (await import(resolve(file))) as { default: () => Promise<void> };
    await bench();
  }
}

void main();

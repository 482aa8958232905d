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
// side by side they would measure each other.
async function main(): Promise<void> {
  for (const file of globSync("{src,server,packages,e2e}/**/*.bench.ts").sort()) {
    const { default: bench } = (await import(resolve(file))) as { default: () => Promise<void> };
    await bench();
  }
}

void main();

/*
 * Checks transpiled skin code in two ways. The first test runs small scripts under the phone's
 * scoping of loop variables and compares their results with what the language prescribes. The
 * second only has the phone's engine read a sample of many kinds of syntax, without running it.
 */
import { guards } from "@ostrel/loom-ui";
import { loadTypeScript } from "./loadTypeScript";
import { readOnPhone } from "./phoneEngine.testing";
import { transpile } from "./transpile";

const { ts } = loadTypeScript();

/** Runs a script as the phone does: what a loop's body declares exists once for the whole function. */
async function runOnPhone(text: string): Promise<unknown> {
  const { script } = transpile(ts, "index.ts", text);
  const exports: { result?: unknown } = {};
  // With `var`, closures made in a loop share one variable: unless `transpile` gives each round
  // its own, the first case below would yield [2, 2] instead of [1, 2]. The replacement works on
  // plain text, so it would also change these words inside a script's strings. `guards` is passed
  // under the name `__skin`, which the script expects as a free variable.
  new Function("exports", "__skin", script.replace(/\b(let|const)\b/g, "var"))(exports, guards);
  return exports.result;
}

/**
 * The closures are called only after the loops have ended, when a shared variable would already
 * hold its last value.
 */
const shown = "const calls: (() => unknown)[] = []; const show = () => calls.map((call) => call());";

// The cases cover what a rewritten loop body must keep: changes to the counter, `continue`,
// `break`, labels, `return`, `var`, `await` and `yield`. In the second case the body raises `i`
// from 0 to 1, and the loop's own step makes it 2 for the next round. That step mustn't reach the
// closure already made, so the results are 1, 3 and 5.
it.each([
  ["for (const x of [1, 2]) calls.push(() => x); export const result = show();", [1, 2]],
  ["for (let i = 0; i < 5; i++) { i++; calls.push(() => i); } export const result = show();", [1, 3, 5]],
  [
    "let n = 0; while (n < 2) { const { a, ...b } = { a: n++, c: n }; calls.push(() => [a, b.c]); } export const result = show();",
    [
      [0, 1],
      [1, 2],
    ],
  ],
  [
    "for (const k in { a: 1, b: 2 }) for (const x of [1, 2]) { if (x === 2) continue; calls.push(() => k + x); } export const result = show();",
    ["a1", "b1"],
  ],
  [
    `outer: for (const a of [1, 2, 3, 4]) {
       for (const b of [1, 2, 3]) {
         if (a === 2) continue outer;
         if (a === 4) break outer;
         switch (b) { case 2: continue; case 3: break; }
         calls.push(() => a * 10 + b);
       }
     }
     export const result = show();`,
    [11, 13, 31, 33],
  ],
  [
    `function find(this: unknown, rows: number[]) {
       for (var row of rows) { var [last = 0, { seen }] = [row, { seen: true }]; const own = row; calls.push(() => own); if (own > 1) return [own, seen]; }
       return [last];
     }
     export const result = [find([1, 2, 3]), find([1]), find([]), ...show()];`,
    [[2, true], [1], [undefined], 1, 2, 1],
  ],
  [
    `async function* pages() { for (const page of [1, 2, 3]) { calls.push(() => page); if (page === 3) return; await null; yield page; } }
     async function all() { const seen = []; for await (const page of pages()) { seen.push(() => page); } return [...seen.map((f) => f()), ...show()]; }
     export const result = all();`,
    [1, 2, 1, 2, 3],
  ],
  [
    `class Missing extends Error { #code = 1; code() { return this?.#code; } }
     for (const x of [1]) calls.push(() => new Missing("x") instanceof Missing && new Missing().code() === x);
     export const result = show();`,
    [true],
  ],
])("means on a phone what it means everywhere: %s", async (text, expected) => {
  expect(await runOnPhone(shown + text)).toEqual(expected);
});

it("writes what the phone's engine can read, whatever the syntax", () => {
  // Shows that the reader does refuse syntax the engine lacks; otherwise the loop below could pass
  // without proving anything.
  expect(() => readOnPhone("async function* pages() {}")).toThrow("async generators are unsupported");
  const everySyntax = `
    import type { A } from "./a"; import b, { c as d } from "./b"; import * as e from "./e"; export * from "./f"; export { d };
    enum Size { Small = 1, Large = Small << 1 } namespace Inner { export const x = 1; } declare const z: any;
    abstract class Shape<T> { static #count = 0; static { Shape.#count ??= 1; } accessor size = 1; declare name: string;
      constructor(private readonly kind: T, public area?: number) {} get double() { return this.size ** 2; } set double(v) { this.size = v; }
      abstract draw(): void; has(o: object) { return #own in o; } #own = () => Shape.#count; async *pages() { yield* [1]; } *[Symbol.iterator]() { yield new.target; } }
    function mark(target: unknown, context: unknown) {} @mark class Marked { @mark field = 1; @mark method() {} }
    export async function load({ a = 1, ...rest }: any, [first, , ...others]: any[] = []) { using file = z; for await (const x of z) if (x?.[a]?.(...others) ?? rest) continue;
      try { await z; } catch { throw new Error("", { cause: first }); } finally { label: do { break label; } while (a satisfies number); } }
    export const text = z\`a\${1_000n}\`, pattern = /(?<year>\\d{4})(?<=x)\\p{L}/dgu, element = <><e.View key="1" {...z}>{text!}<d.Part a-b /></e.View></>;
    z.a ||= z.b &&= void 0, delete z.c; switch (typeof z) { case "a": default: } export default class extends Marked { override method() { super.method(); } }`;
  // A file with an asynchronous generator is written in older syntax as a whole.
  for (const text of [everySyntax, everySyntax.replace("async *pages", "*pages")]) {
    // The wrapper supplies the names a CommonJS module expects. The second text has no
    // asynchronous generator left, so `transpile` keeps its usual target and the newer syntax
    // reaches the engine too.
    readOnPhone(`(function (require, module, exports) {${transpile(ts, "index.tsx", text).script}})`);
  }
});

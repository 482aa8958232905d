import { evaluate } from "./evaluate";
import { createLoaderScript } from "./loaderScript";

const run = (files: Record<string, string>, assets?: Record<string, unknown>) =>
  evaluate(createLoaderScript({ files, entry: "index.tsx", withAssets: Boolean(assets) }), new Map(), assets ?? {});

it("finds modules as the compiler does, whatever folder asks", () => {
  const exported = run({
    "components/card.tsx": `exports.card = [require("../theme").name, require("./parts").name, require("..//data/./colors").ink]`,
    "components/parts/index.ts": `exports.name = "parts"`,
    "data/colors.json": `{\n  "ink": "#222"\n}`,
    "index.tsx": `exports.card = require("./components/card").card`,
    "theme.ts": `exports.name = "theme.ts"`,
    "theme/index.ts": `exports.name = "theme/index.ts"`,
  });
  expect(exported).toEqual({ card: ["theme.ts", "parts", "#222"] });
});

it("gives modules that need each other what is there so far", () => {
  const exported = run({
    "a.ts": `exports.early = 1; exports.seen = require("./b").seen; exports.late = 2`,
    "b.ts": `exports.seen = { ...require("./a") }`,
    "index.tsx": `module.exports = require("./a")`,
  });
  expect(exported).toEqual({ early: 1, seen: { early: 1 }, late: 2 });
});

it("takes an image before a module of the same path, and only in a project that has images", () => {
  const files = { "index.tsx": `exports.image = require("./assets/a.png")` };
  const image = { uri: "file:///a.png", width: 1, height: 2 };
  expect(run(files, { "assets/a.png": image })).toEqual({ image });
  expect(() => run(files)).toThrow("UI_IMPORT: ./assets/a.png");
});

it.each(["() => 1", "async () => 1", "function* () {}", "async function* () {}"])(
  "makes no code from texts, even if a skin got to the constructor: %s",
  (made) => {
    const files = {
      "index.tsx": `exports.kind = (${made}).constructor; exports.make = exports.kind.bind(null, "return this")`,
    };
    const { kind, make } = run(files) as { kind: { name: string }; make: () => unknown };
    expect(kind.name).toMatch(/Function$/);
    expect(make).toThrow(TypeError);
  },
);

it("offers nothing but the modules of the host", () => {
  expect(() => run({ "index.tsx": `require("node:fs")` })).toThrow("UI_IMPORT: node:fs");
  expect(() => run({ "index.tsx": `require("toString")` })).toThrow("UI_IMPORT: toString");
});

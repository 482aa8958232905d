import { globSync, readFileSync } from "node:fs";
import { dictionary } from "./dictionary";
import { texts } from "./texts";

const placeholders = (text = "") => (text.match(/\{\{\w+\}\}/g) ?? []).sort().join();

test("every text stands in both languages, with the same placeholders", () => {
  const faulty = [...dictionary].filter(
    ([, pair]) => pair.length !== 2 || pair.includes("") || placeholders(pair[0]) !== placeholders(pair[1]),
  );
  expect(faulty).toEqual([]);
});

test("both plural forms are there, since engines without plural rules ask for both in either language", () => {
  const twin = (key: string) => key.replace(/(one|other)$/, (form) => (form === "one" ? "other" : "one"));
  const lonely = [...dictionary.keys()].filter((key) => /_(one|other)$/.test(key) && !dictionary.has(twin(key)));
  expect(lonely).toEqual([]);
});

/** Keys also travel through tables and arguments, so every literal that begins with a family's name counts as one. */
function literalKeys(source: string): string[] {
  const lookedUp = [...source.matchAll(/\b(?:t|exists)\(\s*"([^"]+)"/g)];
  const literals = [...source.matchAll(/"([a-zA-Z]+)(?:\.[\w-]+)+"/g)].filter((match) => match[1]! in texts);
  return [...lookedUp.map((match) => match[1]!), ...literals.map((match) => match[0].slice(1, -1))];
}

test("every key that the source looks up has a text", () => {
  const hasText = (key: string) =>
    [key, `${key}_other`, `errors.server.${key}`, `errors.ws.${key}`].some((candidate) => dictionary.has(candidate));
  const isFileName = (key: string) => /\.(json|png|jpg|wav|m4a|zip|db)$/.test(key);
  const missing = globSync("src/**/*.{ts,tsx}")
    .filter((path) => !/\.test\.tsx?$|\/gen\/|\/i18n\/texts\//.test(path))
    .flatMap((path) =>
      literalKeys(readFileSync(path, "utf8"))
        .filter((key) => !hasText(key) && !isFileName(key))
        .map((key) => `${path}: ${key}`),
    );
  expect([...new Set(missing)]).toEqual([]);
});

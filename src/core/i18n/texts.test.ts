import { globSync, readFileSync } from "node:fs";
import { allTexts } from "./dictionary";
import * as texts from "./texts";

const dictionary = allTexts();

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

const sourceFiles = () =>
  globSync("src/**/*.{ts,tsx}").filter((path) => !/\.test\.tsx?$|\/gen\/|\/i18n\/texts\//.test(path));
const sources = () => sourceFiles().map((path) => readFileSync(path, "utf8"));

/** Keys also travel through tables and arguments, so every literal that begins with a family's name counts as one. */
function literalKeys(source: string): string[] {
  const lookedUp = [...source.matchAll(/\b(?:t|exists)\(\s*"([^"]+)"/g)];
  const literals = [...source.matchAll(/"([a-zA-Z]+)(?:\.[\w-]+)+"/g)].filter((match) => match[1]! in texts);
  return [...lookedUp.map((match) => match[1]!), ...literals.map((match) => match[0].slice(1, -1))];
}

/** Keys that end in a value from the server, with the values that it can send. */
const valuesOf: Record<string, readonly string[]> = {
  "chat.memoryLevels.*": ["off", "low", "medium", "high"],
  "errors.actions.*": ["retry", "edit", "contact_support", "select_model"],
  "growth.*": ["theme", "background", "bubble", "frame", "quote", "recap", "cover", "album"],
  "settings.chatFontSizeOptions.*": ["small", "standard", "large"],
};

test("every key that is put together from a value has its texts", () => {
  const composed = sources().flatMap((source) =>
    [...source.matchAll(/`([a-zA-Z]+)(\.[\w.-]*)\$\{[^}`]+\}([\w.-]*)`/g)]
      .filter(([, family]) => family! in texts)
      .map(([, family, path, end]) => `${family}${path}*${end}`),
  );
  const keys = [...dictionary.keys()];
  const isKnown = (pattern: string) => {
    const [start = "", end = ""] = pattern.split("*");
    return keys.some((key) => key.startsWith(start) && key.replace(/_(one|other)$/, "").endsWith(end));
  };
  const expected = Object.entries(valuesOf).flatMap(([pattern, values]) =>
    values.map((value) => pattern.replace("*", value)),
  );
  expect(composed.filter((pattern) => !isKnown(pattern))).toEqual([]);
  expect(expected.filter((key) => !dictionary.has(key))).toEqual([]);
});

test("every key that the source looks up has a text", () => {
  const hasText = (key: string) =>
    [key, `${key}_other`, `errors.server.${key}`, `errors.ws.${key}`].some((candidate) => dictionary.has(candidate));
  // File names, a slot's event handlers and `import.meta` look like keys, too.
  const isOther = (key: string) => /\.(json|png|jpg|wav|m4a|zip|db|on[A-Z]\w*|meta)$/.test(key);
  const missing = sourceFiles().flatMap((path) =>
    literalKeys(readFileSync(path, "utf8"))
      .filter((key) => !hasText(key) && !isOther(key))
      .map((key) => `${path}: ${key}`),
  );
  expect([...new Set(missing)]).toEqual([]);
});

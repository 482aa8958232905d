import * as families from "./texts";

/** Chinese and English side by side. */
type TextPair = readonly string[];
type TextGroup = { readonly [key: string]: TextPair | TextGroup };

function* pairs(group: TextGroup, path: string): Generator<[key: string, pair: TextPair]> {
  for (const [name, entry] of Object.entries(group)) {
    if (Array.isArray(entry)) yield [path + name, entry as TextPair];
    else yield* pairs(entry as TextGroup, `${path}${name}.`);
  }
}

const texts: { readonly [family: string]: TextGroup } = families;
const laidOut = new Map<string, TextPair>();
const unopened = new Set(Object.keys(texts));

/** Finds a text by its dotted key. The first page needs a tenth of all texts, so a family is flattened on first use. */
export function textPair(key: string): TextPair | undefined {
  const known = laidOut.get(key);
  if (known) return known;
  const [family = ""] = key.split(".", 1);
  if (!unopened.delete(family)) return undefined;
  for (const [path, pair] of pairs(texts[family]!, `${family}.`)) laidOut.set(path, pair);
  return laidOut.get(key);
}

/** Every text of the app. */
export function allTexts(): ReadonlyMap<string, TextPair> {
  for (const family of unopened) textPair(family);
  return laidOut;
}

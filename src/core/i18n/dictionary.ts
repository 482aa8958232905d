import { texts, type TextGroup } from "./texts";

function* pairs(group: TextGroup, path = ""): Generator<[key: string, pair: readonly string[]]> {
  for (const [name, entry] of Object.entries(group)) {
    if (Array.isArray(entry)) yield [path + name, entry];
    else yield* pairs(entry as TextGroup, `${path}${name}.`);
  }
}

/** Every text of the app, Chinese and English, under its dotted key. */
export const dictionary: ReadonlyMap<string, readonly string[]> = new Map(pairs(texts));

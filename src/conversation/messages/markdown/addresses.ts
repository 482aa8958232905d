import type { Extension as TreeExtension } from "mdast-util-from-markdown";
import type { Construct, Extension } from "micromark-util-types";

declare module "micromark-util-types" {
  interface TokenTypeMap {
    address: "address";
  }
}

/**
 * An address as it stands in a text. Chinese goes on right behind one: its punctuation ends an address, and so does a
 * character behind a letter, a digit or a comma. Marks that belong to the sentence or to markdown are no part of its end.
 */
const LETTER = String.raw`[a-z0-9/=+\-&%#@$]|(?<![a-z0-9]\.?|[,:;!?'~|])[\u3040-\u9FFF\uAC00-\uD7AF]|[\u00C0-\u1FFF]`;
const MARKS = String.raw`(?:[.,:;!?'_~|](?!https?://))`;
export const ADDRESS = new RegExp(
  String.raw`(?<![a-z0-9])(?:https?://(?=[^\s/])|www\.(?=[a-z0-9-]+\.))(?:${MARKS}*(?:${LETTER}|\((?:${MARKS}|${LETTER})*\)))+`,
  "gi",
);

/** Makes links of the addresses in `text`; nothing in them is read as markdown. */
export function addressSyntax(text: string): Extension {
  const lengths = new Map(Array.from(text.matchAll(ADDRESS), ({ 0: address, index }) => [index, address.length]));
  const construct: Construct = {
    name: "address",
    tokenize(effects, ok, nok) {
      let left = lengths.get(this.now().offset) ?? 0;
      return (first) => {
        if (left === 0) return nok(first);
        effects.enter("address");
        return proceed(first);
      };
      function proceed(code: Parameters<typeof ok>[0]): ReturnType<typeof ok> {
        if (left === 0) {
          effects.exit("address");
          return ok(code);
        }
        left -= 1;
        effects.consume(code);
        return proceed;
      }
    },
  };
  const starts = Array.from("hHwW", (letter) => [letter.charCodeAt(0), construct] as const);
  return lengths.size > 0 ? { text: Object.fromEntries(starts) } : {};
}

export const addressLinks: TreeExtension = {
  enter: {
    address(token) {
      const value = this.sliceSerialize(token);
      this.enter({ type: "link", url: /^w/i.test(value) ? `http://${value}` : value, children: [] }, token);
      this.enter({ type: "text", value }, token);
    },
  },
  exit: {
    address(token) {
      this.exit(token);
      this.exit(token);
    },
  },
};

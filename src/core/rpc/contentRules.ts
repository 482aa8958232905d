import type { ContentModerationConfig } from "./gen/companion/v1/companion_pb";
import { finishNow, type Pausable } from "./pausable";

/** Results and messages name the categories in this order. */
export const CONTENT_CATEGORIES = [
  "sexual",
  "violence",
  "politics",
  "gambling",
  "drugs",
  "fraud",
  "abuse",
  "other",
] as const;
type ContentCategory = (typeof CONTENT_CATEGORIES)[number];

export interface ModerationResult {
  categories: ContentCategory[];
  /** The ids of the rules that matched, at most one for each category. */
  ruleIds: string[];
}

export interface ContentMatcher {
  (text: string): boolean;
  inspect(...texts: string[]): ModerationResult;
  /** The same with pauses, so that many or long texts don't block the screen. */
  inspectPausing(texts: Iterable<string>): Pausable<ModerationResult>;
}

// As much as the phone looks through in a few milliseconds.
const WINDOW = 16_384;
const BLANK = /[\t-\r \u0085\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000]/;

/** Only the letters A to Z: rules and texts must meet the same folding on every device and on the server. */
function foldASCII(text: string): string {
  return text.replace(/[A-Z]+/g, (capitals) => capitals.toLowerCase());
}

function* trimBlanks(text: string): Pausable<string> {
  let start = 0;
  let end = text.length;
  for (; start < end && BLANK.test(text[start]!); start++) if (start % WINDOW === 0) yield;
  for (; end > start && BLANK.test(text[end - 1]!); end--) if (end % WINDOW === 0) yield;
  return text.slice(start, end);
}

type RuleIds = Map<string, string>;

/** A category's folded rule texts with their rule ids; of equal texts the later rule counts. */
type CategoryRules = { category: ContentCategory; exact: RuleIds; substring: RuleIds };

function groupRules(config: ContentModerationConfig): CategoryRules[] {
  const groups = CONTENT_CATEGORIES.map((category): CategoryRules => {
    return { category, exact: new Map(), substring: new Map() };
  });
  const inForce = config.enabled ? config.rules.filter((rule) => rule.enabled) : [];
  for (const { text, id, matchMode, category } of inForce) {
    const group = groups.find((candidate) => candidate.category === (category || "other"));
    if (!group || !text || (matchMode !== "exact" && matchMode !== "substring")) throw new Error("APP-CONTENT-002");
    group[matchMode].set(foldASCII(text), id);
  }
  return groups;
}

type SubstringRule = { category: ContentCategory; text: string; id: string };

/** By first character, so that a scan compares almost nothing at most places, however many rules there are. */
function indexSubstrings(groups: CategoryRules[]): Map<string, SubstringRule[]> {
  const index = new Map<string, SubstringRule[]>();
  for (const { category, substring } of groups) {
    for (const [text, id] of substring) {
      const sameStart = index.get(text[0]!) ?? [];
      sameStart.push({ category, text, id });
      index.set(text[0]!, sameStart);
    }
  }
  return index;
}

function longest(texts: Iterable<string>): number {
  let length = 0;
  for (const text of texts) length = Math.max(length, text.length);
  return length;
}

/** Fails with the code "APP-CONTENT-002" when a rule in force is invalid. */
export function compileModeration(config: ContentModerationConfig): ContentMatcher {
  const groups = groupRules(config);
  const substrings = indexSubstrings(groups);
  const longestExact = longest(groups.flatMap(({ exact }) => [...exact.keys()]));
  const longestSubstring = longest(groups.flatMap(({ substring }) => [...substring.keys()]));

  function findExact(text: string, hits: Map<ContentCategory, string>): void {
    if (text.length > longestExact) return;
    const folded = foldASCII(text);
    for (const { category, exact } of groups) {
      const id = exact.get(folded);
      if (id !== undefined && !hits.has(category)) hits.set(category, id);
    }
  }

  function* findSubstrings(text: string, hits: Map<ContentCategory, string>): Pausable<void> {
    if (substrings.size === 0) return;
    for (let start = 0; start < text.length; start += WINDOW) {
      if (start > 0) yield;
      const end = Math.min(start + WINDOW, text.length);
      const window = foldASCII(text.slice(start, end + longestSubstring));
      for (let at = 0; at < end - start; at++) {
        for (const rule of substrings.get(window[at]!) ?? []) {
          if (!hits.has(rule.category) && window.startsWith(rule.text, at)) hits.set(rule.category, rule.id);
        }
      }
    }
  }

  function* inspectPausing(texts: Iterable<string>): Pausable<ModerationResult> {
    const hits = new Map<ContentCategory, string>();
    for (const text of texts) {
      findExact(text, hits);
      findExact(yield* trimBlanks(text), hits);
      yield* findSubstrings(text, hits);
      yield;
    }
    const categories = CONTENT_CATEGORIES.filter((category) => hits.has(category));
    const ruleIds = categories.map((category) => hits.get(category)!).filter((id) => id !== "");
    return { categories, ruleIds: [...new Set(ruleIds)] };
  }

  const inspect = (...texts: string[]) => finishNow(inspectPausing(texts));
  return Object.assign((text: string) => inspect(text).categories.length > 0, { inspect, inspectPausing });
}

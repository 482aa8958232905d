import type { Translate } from "../i18n";

/** The order matters: a model belongs to the first family found in its provider, name or id. */
const families = ["Gemini", "GPT", "DeepSeek", "Kimi", "Claude", "Grok", "Doubao", "GLM"];
const namedFamilies = new Set(["claude", "gpt", "gemini", "doubao", "glm", "kimi"]);

type NamedModel = { provider: string; displayName: string; id: string };

export function modelFamily({ provider, displayName, id }: NamedModel, fallback: string): string {
  const names = `${provider} ${displayName} ${id}`.toLowerCase();
  return families.find((family) => names.includes(family.toLowerCase())) ?? fallback;
}

export function modelFamilyDisplayName(family: string, t: Translate): string {
  const alias = family.toLowerCase();
  return families.includes(family) && namedFamilies.has(alias) ? t(`model.familyAliases.${alias}`) : family;
}

const tiers: Record<string, Record<string, string>> = {
  claude: { opus: "O", sonnet: "S", haiku: "H" },
  gpt: { sol: "S", luna: "L", astra: "A", terra: "T" },
  gemini: { pro: "P", flash: "F", lite: "L" },
};
const isDate = (token: string) => /^\d{4}-\d{2}-\d{2}$/.test(token);
const isVersionPart = (token = "") => /^\d{1,2}$/.test(token);

/** A model's name, shortened for narrow lines: "claude-opus-4-1" becomes "Claude O 4.1". */
export function modelDisplayName(name: string, t: Translate): string {
  const [, word = "", rest = ""] = /^(claude|gpt|gemini)(?=$|[-_\s])(.*)$/is.exec(name.trim()) ?? [];
  if (!word) return name;
  const family = word.toLowerCase();
  const tokens = rest.match(/\d{4}-\d{2}-\d{2}|[^\s_-]+/g) ?? [];
  const version = tokens.findIndex(isVersionPart);
  if (version >= 0 && isVersionPart(tokens[version + 1])) {
    tokens.splice(version, 2, `${tokens[version]}.${tokens[version + 1]}`);
  }
  const shown = tokens.map((token) => (isDate(token) ? `(${token})` : (tiers[family]?.[token.toLowerCase()] ?? token)));
  return [t(`model.nameAliases.${family}`), ...shown].join(" ");
}

const signs: Record<string, string> = { CNY: "¥", RMB: "¥", USD: "$" };

/** What a million tokens cost, as published: the amount is never parsed or rounded. */
export function formatModelPrice(
  amount: string,
  currency: string,
  unavailable: string,
  resonance?: (amount: string) => string,
): string {
  const price = amount.trim();
  if (!price) return unavailable;
  const code = currency.trim().toUpperCase();
  if (code === "RESONANCE" && resonance) return resonance(price);
  return `${signs[code] ?? currency}${price}/M`;
}

/** A whole number of any size in groups of three, with Latin digits and the locale's own sign between the groups. */
export function formatInteger(value: bigint | number, locale?: string): string {
  const parts = new Intl.NumberFormat(locale).formatToParts?.(1000);
  const group = parts
    ? parts.find(({ type }) => type === "group")?.value
    : new Intl.NumberFormat(locale).format(1000).replace(/\p{Nd}/gu, "");
  return String(value).replace(/\B(?=(\d{3})+$)/g, group || ",");
}

import { useSyncExternalStore } from "react";
import { device } from "@/platform/device";
import { isolated } from "../shared/text";
import { textPair } from "./dictionary";

export type AppLanguage = "zh-CN" | "en";
export type LanguageMode = "system" | AppLanguage;

/** Fill the placeholders; `count` also chooses the plural variant, `defaultValue` stands in for a missing text. */
type TextValues = { count?: number; defaultValue?: string; [placeholder: string]: string | number | undefined };
export type Translate = (key: string, values?: TextValues) => string;

export function resolveAppLanguage(mode: LanguageMode): AppLanguage {
  if (mode !== "system") return mode;
  return device.locales()[0]?.languageCode === "zh" ? "zh-CN" : "en";
}

function textIn(language: AppLanguage, key: string, count?: number): string | undefined {
  const isOne = language === "en" && count === 1;
  const pair = (count !== undefined && textPair(`${key}_${isOne ? "one" : "other"}`)) || textPair(key);
  return pair?.[language === "en" ? 1 : 0];
}

/** Marks both ends of a value in a Chinese text, until `spaceValues` has decided whether a space belongs there. */
const EDGE = "\uE000";

/** Chinese text puts a space around Latin words and digits, but not around Chinese ones; a name may be either. */
const spaceValues = (text: string) =>
  text
    .replace(/(?<=\p{Script=Han}) ?\uE000 ?(?=\p{Script=Han})/gu, "")
    .replace(
      /(?<=\p{Script=Han}) ?\uE000 ?(?=\u2068?[\p{L}\p{N}])|(?<=[\p{L}\p{N}]\u2069?) ?\uE000 ?(?=\p{Script=Han})/gu,
      " ",
    )
    .replaceAll(EDGE, "");

const translateTo = (language: AppLanguage): Translate => {
  const edge = language === "en" ? "" : EDGE;
  return (key, values) => {
    const text = textIn(language, key, values?.count) ?? values?.defaultValue ?? key;
    if (!values) return text;
    const filled = text.replace(
      /\{\{(\w+)\}\}/g,
      (_, name: string) => `${edge}${isolated(String(values[name] ?? ""))}${edge}`,
    );
    return edge ? spaceValues(filled) : filled;
  };
};
const translators = { "zh-CN": translateTo("zh-CN"), en: translateTo("en") };

/** A translator that stays with one language whatever the current one is. */
export function translatorFor(language: AppLanguage): Translate {
  return translators[language];
}

let current = resolveAppLanguage("system");
const listeners = new Set<() => void>();

export function currentLocale(): AppLanguage {
  return current;
}

export async function changeLanguage(language: AppLanguage): Promise<void> {
  if (language === current) return;
  current = language;
  listeners.forEach((listener) => listener());
}

/** For code outside screens; a screen takes `t` from `useTranslation`, so that it follows a change of language. */
export const t: Translate = (key, values) => translators[currentLocale()](key, values);

export function exists(key: string): boolean {
  return textPair(key) !== undefined;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function useTranslation(): { t: Translate; language: AppLanguage } {
  const language = useSyncExternalStore(subscribe, currentLocale, currentLocale);
  return { t: translators[language], language };
}

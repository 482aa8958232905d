import { createInstance } from "i18next";
import { useSyncExternalStore } from "react";
import { device } from "@/platform/device";
import { dictionary } from "./dictionary";

export type AppLanguage = "zh-CN" | "en";
export type LanguageMode = "system" | AppLanguage;

/** Fill the placeholders; `count` also chooses the plural variant, `defaultValue` stands in for a missing text. */
type TextValues = { count?: number; defaultValue?: string; [placeholder: string]: string | number | undefined };
export type Translate = (key: string, values?: TextValues) => string;

export function resolveAppLanguage(mode: LanguageMode): AppLanguage {
  if (mode !== "system") return mode;
  return device.locales()[0]?.languageCode === "zh" ? "zh-CN" : "en";
}

/** Laid out when they are first needed: hardly anyone reads both languages. */
function textsIn(column: 0 | 1) {
  let texts: Record<string, string | undefined> | undefined;
  return {
    get translation() {
      return (texts ??= Object.fromEntries(Array.from(dictionary, ([key, pair]) => [key, pair[column]])));
    },
  };
}

const i18n = createInstance();
void i18n.init({
  initAsync: false,
  lng: resolveAppLanguage("system"),
  fallbackLng: "en",
  resources: { "zh-CN": textsIn(0), en: textsIn(1) },
  // Whole dotted keys: a group of texts is no text, and server codes may hold any character.
  keySeparator: false,
  nsSeparator: false,
  interpolation: { escapeValue: false },
});

/** Stands on both sides of a value that goes into a Chinese text, until its neighbours are known. */
const EDGE = "\uE000";

const withEdges = (values: TextValues): TextValues =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, `${EDGE}${value ?? ""}${EDGE}`]));

/** Chinese sets Latin words and digits apart by a space, but not its own words; a name may be either. */
const spaceValues = (text: string) =>
  text
    .replace(/(?<=\p{Script=Han}) ?\uE000 ?(?=\p{Script=Han})/gu, "")
    .replace(/(?<=\p{Script=Han}) ?\uE000 ?(?=[\p{L}\p{N}])|(?<=[\p{L}\p{N}]) ?\uE000 ?(?=\p{Script=Han})/gu, " ")
    .replaceAll(EDGE, "");

const translateTo =
  (lng: AppLanguage): Translate =>
  (key, values) => {
    const fixed = values ? undefined : dictionary.get(key)?.[lng === "en" ? 1 : 0];
    // Nearly every text, in every row of a list: the way through the library costs more than drawing it.
    if (fixed && !fixed.includes("{{")) return fixed;
    const { count, defaultValue } = values ?? {};
    const replace = values && lng === "zh-CN" ? withEdges(values) : values;
    // Apart from the options, or a placeholder named like an option would change how the text is looked up; and never
    // nested, or a user's name could pull in another text.
    const text = i18n.t(key, { lng, count, defaultValue, replace: replace ?? {}, nest: false });
    return lng === "en" ? text : spaceValues(text);
  };
const translators = { "zh-CN": translateTo("zh-CN"), en: translateTo("en") };

/** A translator that stays with one language whatever the current one is. */
export function translatorFor(language: AppLanguage): Translate {
  return translators[language];
}

export function currentLocale(): AppLanguage {
  return i18n.language === "zh-CN" ? "zh-CN" : "en";
}

export async function changeLanguage(language: AppLanguage): Promise<void> {
  if (language !== i18n.language) await i18n.changeLanguage(language);
}

/** For code outside screens; a screen takes `t` from `useTranslation`, so that it follows a change of language. */
export const t: Translate = (key, values) => translators[currentLocale()](key, values);

export function exists(key: string): boolean {
  return dictionary.has(key);
}

function subscribe(listener: () => void): () => void {
  i18n.on("languageChanged", listener);
  return () => i18n.off("languageChanged", listener);
}

export function useTranslation(): { t: Translate; language: AppLanguage } {
  const language = useSyncExternalStore(subscribe, currentLocale, currentLocale);
  return { t: translators[language], language };
}

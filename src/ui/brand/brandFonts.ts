import { useTranslation } from "@/core/i18n";

/** The product's name is written in Latin letters in every language. */
export const brandNameFonts = { upright: "Newsreader_500Medium", italic: "Newsreader_500Medium_Italic" };

/** The serif faces of titles and mottoes. Chinese has no italics, so its letters stay upright. */
export function useBrandFonts(): { serif: string; serifItalic: string } {
  const { language } = useTranslation();
  if (language === "zh-CN") return { serif: "NotoSerifSCAuthTitle", serifItalic: "NotoSerifSCAuthTitle" };
  return { serif: brandNameFonts.upright, serifItalic: brandNameFonts.italic };
}

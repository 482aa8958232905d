import type { Translate } from "@/core/i18n";
import type { ChatKeepsake } from "@/core/rpc/gen/companion/v1/companion_pb";
import { growthPalettes, themeColors, type ThemeColors } from "@/slots/theme/colors";
import { packagedGrowthAssets } from "@/ui/growth/catalog";

/** The layout of messages that were kept as they are. */
export const FORWARDED = "forward-default";

/** The title of a keepsake, on its page and in the list. */
export const paperTitle = (t: Translate, { title }: Pick<ChatKeepsake, "title">) => title || t("growth.works");

type Styled = Pick<ChatKeepsake, "kind" | "layoutAssetKey" | "coverAssetKey">;

export type PaperLook = ReturnType<typeof paperLook>;

/** How a page looks in the chosen style. A cover only applies to the first page. */
export function paperLook({ kind, layoutAssetKey, coverAssetKey }: Styled, page: number) {
  const key = page === 0 && coverAssetKey ? coverAssetKey : layoutAssetKey;
  const isCover = key.startsWith("cover-");
  const isAlbum = isCover || kind === "album";
  const isLong = key === "recap-long";
  const isNote = key === "quote-note" || key === "quote-page";
  const hasRule = isAlbum || isLong;
  return {
    key,
    isFilm: key === "quote-film",
    isNote,
    isLong,
    isCover,
    isBound: key === "album-bound",
    hasChapters: key === "recap-chapters",
    hasDays: key === "recap-days",
    hasRule,
    margin: key === "album-margins" ? 56 : hasRule ? 36 : 26,
    picture: key && (pictures[key] ?? (isNote ? "theme-dawn" : isAlbum ? "bg-linen" : "theme-rain")),
  };
}

const pictures: Record<string, string | undefined> = {
  "cover-together": "theme-window",
  "cover-season": "theme-garden",
  "quote-film": "theme-orbit",
  "quote-postcard": "bg-letter",
};

export type PaperPaint = ReturnType<typeof paperPaint>;

/** The colours of a page. The film style is dark in the light theme, too. */
export function paperPaint({ key, isFilm }: PaperLook, scheme: "light" | "dark", colors: ThemeColors) {
  if (isFilm) {
    const { background, text, textSecondary, textMuted } = themeColors.dark.photoStage;
    const { border, shadow } = themeColors.dark;
    return { paper: background, text, secondary: textSecondary, muted: textMuted, border, shadow };
  }
  const palette = packagedGrowthAssets.find(({ id }) => id === key)?.palette as keyof typeof growthPalettes | undefined;
  const { surfaceRaised, ink, secondary, muted, border, shadow } = colors;
  const tint = palette && growthPalettes[palette][scheme];
  return { paper: surfaceRaised, tint, text: ink, secondary, muted, border, shadow };
}

import type { Translate } from "@/core/i18n";

/** A personality type, or a questionnaire's result. */
export interface PosterItem {
  id: string;
  /** Empty where a result has none. */
  typeCode: string;
}

/** What the server prints on a shared picture. A result without a type has no texts about types. */
export function posterLabels(typeCode: string, name: string, t: Translate) {
  return {
    typeName: typeCode && t(`hippocampus.types.${typeCode}`, { defaultValue: "" }),
    typeTagline: typeCode && t(`hippocampus.typeTaglines.${typeCode}`, { defaultValue: "" }),
    preferenceLabels: [...typeCode].map((letter) => t(`hippocampus.preferences.${letter}`, { defaultValue: "" })),
    reactionTitle: t("hippocampus.reactionTitle", { name }),
    tieLabel: t("hippocampus.dimensionTie"),
    headerLabel: t("hippocampus.posterHeaderLabel"),
    brandLine: t("hippocampus.posterBrandLine"),
    inviteLabel: t("hippocampus.posterInviteLabel"),
    inviteHint: t("hippocampus.posterInviteHint"),
    userGuessLabel: t("hippocampus.posterUserGuessLabel"),
  };
}

/** The type comes from outside: only its letters and digits get into a file's name. */
export const posterFileName = (typeCode: string, now: number) =>
  `ostrel-${typeCode.toLowerCase().replace(/[^a-z0-9]/g, "")}-${now}.png`;

const BAR_HEIGHT = 54;
const FOOTER_HEIGHT = 96;

/** The frame of the poster, three to four, in what the bars leave of the window. */
export function posterFrame(window: { width: number; height: number }, insets: { top: number; bottom: number }) {
  const free = Math.max(200, window.height - insets.top - insets.bottom - BAR_HEIGHT - FOOTER_HEIGHT - 24);
  const width = Math.min(window.width - 48, free * 0.75);
  return { width, height: (width * 4) / 3 };
}

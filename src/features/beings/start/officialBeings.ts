import type { Translate } from "@/core/i18n";

export const officialBeingIds = ["parovi", "oluma", "kestin", "ivro", "dalmet"] as const;
export type OfficialBeingId = (typeof officialBeingIds)[number];

interface OfficialBeingEntry {
  name: string;
  /** Separated by " · ". */
  tags: string;
  description: string;
  personality: string;
  identity: string;
  relationship: string;
  /** Only for the model that plays them. */
  instruction: string;
  portrait: number;
  /** The chat background. It is calm where the messages are, and shows the character small at its edge. */
  place: number;
  /** Width to height. */
  portraitRatio: number;
}

function entryOf(id: OfficialBeingId, portrait: number, place: number): OfficialBeingEntry {
  const text = (field: string) => `being.start.cards.${id}.${field}`;
  return {
    name: text("name"),
    tags: text("tags"),
    description: text("description"),
    personality: text("personality"),
    identity: text("identity"),
    relationship: text("relationship"),
    instruction: text("instruction"),
    portrait,
    place,
    portraitRatio: 0.75,
  };
}

export const officialBeingData: Readonly<Record<OfficialBeingId, OfficialBeingEntry>> = {
  parovi: entryOf(
    "parovi",
    require("../../../../assets/beings/parovi-portrait.png"),
    require("../../../../assets/beings/parovi-place.webp"),
  ),
  oluma: entryOf(
    "oluma",
    require("../../../../assets/beings/oluma-portrait.png"),
    require("../../../../assets/beings/oluma-place.webp"),
  ),
  kestin: entryOf(
    "kestin",
    require("../../../../assets/beings/kestin-portrait.png"),
    require("../../../../assets/beings/kestin-place.webp"),
  ),
  ivro: entryOf(
    "ivro",
    require("../../../../assets/beings/ivro-portrait.png"),
    require("../../../../assets/beings/ivro-place.webp"),
  ),
  dalmet: entryOf(
    "dalmet",
    require("../../../../assets/beings/dalmet-portrait.png"),
    require("../../../../assets/beings/dalmet-place.webp"),
  ),
};

/** For an unknown address, shows a character all the same instead of an error. */
export const officialBeingOf = (slug: unknown): OfficialBeingId =>
  officialBeingIds.find((id) => id === slug) ?? "oluma";

export const tagsOf = (tags: string) => tags.split(" · ");

/** Everything about a character in one text, with what the user adds about the two of them. */
export function composeInstruction(id: OfficialBeingId, supplement: string, t: Translate): string {
  const { identity, personality, relationship, instruction } = officialBeingData[id];
  const added = supplement.trim() && `${t("being.start.detail.supplement")}：${supplement.trim()}`;
  return [t(identity), t(personality), t(relationship), t(instruction), added].filter(Boolean).join("\n\n");
}

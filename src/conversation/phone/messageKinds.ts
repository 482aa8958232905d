import type { Translate } from "@/core/i18n";
import type { SocialMessage } from "@/core/rpc/gen/companion/v1/social_pb";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import type { MessageContent } from "@/data/sending/outbox";

type Kind = PhoneModeMessage["kind"];

/** Text keys for messages without text, as they appear in one-line previews. */
const lines: Record<Kind, string | undefined> = {
  text_message: undefined,
  image_message: "phone.imageMessage",
  voice_message: "phone.voiceMessage",
  sticker_message: "phone.stickers.message",
  friend_request: "phone.friendRequestPreview",
};

/** Messages between people are drawn like those of beings, so each kind has its counterpart. */
const betweenPeople: Record<Exclude<MessageContent["kind"], "again">, Kind> = {
  text: "text_message",
  image: "image_message",
  voice: "voice_message",
  sticker: "sticker_message",
};
const knownBetweenPeople = new Map<string, Kind>(Object.entries(betweenPeople));

export function messageLine({ kind, text }: { kind: string; text: string }, t: Translate): string {
  const line = lines[kind as Kind];
  return line ? t(line) : text;
}

/** A kind that only a newer server knows is shown as text, or at least as "new message". */
export function socialContent({ kind, text }: Pick<SocialMessage, "kind" | "text">, t: Translate) {
  const known = knownBetweenPeople.get(kind);
  return known ? { kind: known, text } : { kind: "text_message" as const, text: text || t("social.newMessage") };
}

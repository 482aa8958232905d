import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

const kindTexts: Partial<Record<PhoneModeMessage["kind"], string>> = {
  voice_message: "phone.voiceMessage",
  image_message: "phone.imageMessage",
  sticker_message: "phone.stickers.message",
};

/** What a contact's row says of the latest message. */
export function previewOf(message: PhoneModeMessage | undefined, t: (key: string) => string): string {
  if (message?.kind === "friend_request") return t("phone.friendRequestPreview");
  if (message?.withdrawn) return t("phone.withdrawn");
  const kind = message && kindTexts[message.kind];
  return kind ? t(kind) : message?.text || t("phone.startChat");
}

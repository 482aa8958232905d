import { messageLine } from "@/conversation/phone/messageKinds";
import type { Translate } from "@/core/i18n";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

/** The text below a contact's name: the latest message, or an invitation to start a chat. */
export function previewOf(message: PhoneModeMessage | undefined, t: Translate): string {
  if (message?.withdrawn) return t("phone.withdrawn");
  return (message && messageLine(message, t)) || t("phone.startChat");
}

import { messageLine } from "@/conversation/phone/messageKinds";
import type { Translate } from "@/core/i18n";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

/** What a contact's row says of the latest message. */
export function previewOf(message: PhoneModeMessage | undefined, t: Translate): string {
  if (message?.withdrawn) return t("phone.withdrawn");
  return (message && messageLine(message, t)) || t("phone.startChat");
}

import type { Translate } from "@/core/i18n";

type Profile = { phone?: string; email?: string; preferredName?: string } | null | undefined;

/** The signed-in user's name. A `label`, such as a name that is being edited, comes first. */
export const accountName = (me: Profile, t: Translate, label = "") =>
  label || me?.preferredName || me?.email || t("settings.defaultName");

/** The phone number with its middle digits hidden or, without one, the email address. */
export const accountIdentifier = (me: Profile, t: Translate) =>
  me?.phone?.replace(/^(?:\+86)?(\d{3})\d{4}(\d{4})$/, "$1****$2") || me?.email || t("settings.signedIn");

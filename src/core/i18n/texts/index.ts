import accountDeletion from "./accountDeletion";
import auth from "./auth";
import common from "./common";
import compatibility from "./compatibility";
import errors from "./errors";
import language from "./language";
import message from "./message";
import onboarding from "./onboarding";
import timeZone from "./timeZone";

/** Pairs of Chinese and English side by side, or groups of such pairs. */
export type TextGroup = { readonly [key: string]: readonly string[] | TextGroup };

export const texts: TextGroup = {
  accountDeletion,
  auth,
  common,
  compatibility,
  errors,
  language,
  message,
  onboarding,
  timeZone,
};

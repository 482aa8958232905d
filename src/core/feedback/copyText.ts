/*
 * Copies text and shows a toast for the outcome, unless Android already confirms the success
 * itself.
 */
import * as Clipboard from "expo-clipboard";
import { Platform } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";

/** From this API level on, Android itself shows what was copied. */
const ANDROID_CONFIRMS_SINCE = 33;

export async function copyText(text: string): Promise<void> {
  // A rejection becomes false, so it ends in the same error toast.
  const copied = await Clipboard.setStringAsync(text).catch(() => false);
  if (!copied) showFeedback({ kind: "error", text: t("common.copyFailed") });
  else if (Platform.OS !== "android" || Platform.Version < ANDROID_CONFIRMS_SINCE) {
    showFeedback({ kind: "success", text: t("common.copied") });
  }
}

import { router, type Href } from "expo-router";
import { feedback, showFeedback, type FeedbackOptions } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";

const SHOWN_MS = 10_000;

/** Tells a user who has gone to another page that something has ended, with a button that opens it. */
export function tellElsewhere(kind: FeedbackOptions["kind"], text: string, address: Href): number {
  const id = showFeedback({
    kind,
    text,
    lifetime: { mode: "timed", durationMs: SHOWN_MS, closeButton: true },
    actions: [
      {
        key: "show",
        label: t("common.show"),
        emphasis: "primary",
        onPress() {
          feedback.dismiss(id);
          router.navigate(address);
        },
      },
    ],
  });
  return id;
}

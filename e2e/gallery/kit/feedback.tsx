/*
 * Shows toasts in two ways: one named in the query appears when the page mounts, and a button for
 * each sample shows it on demand. Both go through the same feedback call, and the layer around the
 * page also encloses the dialog, so a toast can be checked while that dialog is open.
 */
import { useLocalSearchParams } from "expo-router";
import { useEffect, useState } from "react";
import { feedback, showFeedback, type FeedbackOptions } from "@/core/feedback/feedback";
import { ProductPresentationScope } from "@/slots/seam";
import { AppFeedbackLayer } from "@/ui/feedback";
import { ProductButton, ProductPage, ProductText } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";

const nothing = () => undefined;
/**
 * The keys serve twice, as values of `?toast=` and as button labels such as "Show info".
 */
const toasts: Record<string, FeedbackOptions> = {
  info: { kind: "info", text: "Mira is reading your letter." },
  success: { kind: "success", text: "已保存" },
  warning: { kind: "warning", text: "You're offline. Messages wait on this phone and go out by themselves." },
  error: { kind: "error", text: "Couldn't reach the server. Please try again. (APP-AUTH-101)" },
  actions: {
    kind: "error",
    text: "The reply stopped halfway.",
    actions: [
      { key: "later", label: "Later", emphasis: "secondary", onPress: nothing },
      { key: "retry", label: "Try again", emphasis: "primary", onPress: nothing },
    ],
  },
};

/** Toasts of every kind, on the page and above a dialog. `?toast=…&held=1` keeps one for looking at it. */
export default function Feedback() {
  const { toast = "", held } = useLocalSearchParams<{ toast?: string; held?: string }>();
  const [asking, setAsking] = useState(false);
  useEffect(() => {
    const options = toasts[toast];
    // Without a parameter the name is empty and matches no sample, so nothing is shown on arrival.
    if (!options) return;
    // Any non-empty `held` counts, even "0", as it is a string. A held info toast gets no close
    // button; the other kinds do.
    const lifetime = held ? ({ mode: "manual", closeButton: options.kind !== "info" } as const) : undefined;
    const id = showFeedback({ ...options, lifetime });
    // Takes the toast away when the parameters change or the page unmounts; otherwise a held one
    // would outlive its page. Toasts shown by the buttons are not tracked here.
    return () => feedback.remove(id);
  }, [toast, held]);
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <ProductPage scroll contentClassName="gap-3 px-5 py-6">
          <ProductText role="title">Toasts</ProductText>
          {Object.entries(toasts).map(([name, options]) => (
            <ProductButton
              key={name}
              variant="secondary"
              label={`Show ${name}`}
              action={{ onPress: () => showFeedback(options) }}
            />
          ))}
          <ProductButton label="Ask something" action={{ onPress: () => setAsking(true) }} />
        </ProductPage>
        <ConfirmDialog
          visible={asking}
          title="Delete this chat?"
          message="Mira keeps what she remembers."
          onCancel={() => setAsking(false)}
          onConfirm={() => setAsking(false)}
        />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}

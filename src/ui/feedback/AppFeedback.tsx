import { useEffect, useRef } from "react";
import { feedback, showFeedback, type FeedbackAction, type FeedbackOptions } from "@/core/feedback/feedback";
import { useScreenFocused } from "@/slots/seam/screenFocus";

type AppFeedbackProps = {
  /** A further condition. Without a message, there is nothing to show in any case. */
  visible?: boolean;
  message: string;
  kind?: FeedbackOptions["kind"];
  lifetime?: FeedbackOptions["lifetime"];
  actions?: FeedbackAction[];
  /** Called when the toast has disappeared by itself or was closed. The owner must end its condition here. */
  onDismiss: () => void;
};

/** A toast that exists while a condition of its screen holds and the screen is in front. */
export function AppFeedback(props: AppFeedbackProps) {
  const { visible = true, message, kind = "error", lifetime, actions, onDismiss } = props;
  const focused = useScreenFocused();
  const text = message.trim();
  const shown = visible && focused && text !== "";
  const withActions = Boolean(actions?.length);
  const lifetimeKey = JSON.stringify(lifetime);
  const latest = useRef({ lifetime, actions, onDismiss });
  const toast = useRef<number>(undefined);

  useEffect(() => {
    latest.current = { lifetime, actions, onDismiss };
  });
  useEffect(() => {
    if (!shown) return;
    const id = showFeedback({
      text,
      kind,
      lifetime: latest.current.lifetime,
      actions: latest.current.actions,
      onDismiss: () => latest.current.onDismiss(),
    });
    toast.current = id;
    return () => {
      toast.current = undefined;
      feedback.remove(id);
    };
  }, [shown, text, kind, withActions, lifetimeKey]);
  useEffect(() => {
    // Only labels or handlers have changed: the toast keeps its place and its remaining time.
    if (toast.current !== undefined && withActions) feedback.update(toast.current, { actions });
  }, [actions, withActions]);
  return null;
}

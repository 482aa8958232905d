import { showFeedback } from "@/core/feedback/feedback";
import { isRecord, textOf } from "@/core/shared/json";

type Acknowledge = (notificationIds: string[]) => Promise<unknown>;

// Shared by all receivers: a toast can stay on the screen longer than the access token of the receiver that showed it.
const received = new Set<string>();
let acknowledgeNow: Acknowledge;

/**
 * Shows each of the server's notifications once and tells the server when the user has seen it. One that was never
 * shown is never acknowledged, so the server sends it again.
 */
export function createNotificationReceiver(acknowledge: Acknowledge) {
  acknowledgeNow = acknowledge;
  return (notifications: unknown) => {
    for (const notification of Array.isArray(notifications) ? notifications : []) {
      if (!isRecord(notification)) continue;
      const id = textOf(notification.notification_id);
      const text = [textOf(notification.title), textOf(notification.body)].filter(Boolean).join("\n");
      if (!id || !text || received.has(id)) continue;
      received.add(id);
      const onDismiss = () => {
        acknowledgeNow([id]).catch(() => received.delete(id));
      };
      showFeedback({ kind: "info", text, lifetime: { mode: "manual", closeButton: true }, onDismiss });
    }
  };
}

import { showFeedback } from "@/core/feedback/feedback";
import { isRecord, textOf } from "@/core/shared/json";

/**
 * Shows each of the server's notifications once and tells the server when the user has seen it. One that was never
 * shown is never acknowledged, so the server sends it again.
 */
export function createNotificationReceiver(acknowledge: (notificationIds: string[]) => Promise<unknown>) {
  const received = new Set<string>();
  return (notifications: unknown) => {
    for (const notification of Array.isArray(notifications) ? notifications : []) {
      if (!isRecord(notification)) continue;
      const id = textOf(notification.notification_id);
      const text = [textOf(notification.title), textOf(notification.body)].filter(Boolean).join("\n");
      if (!id || !text || received.has(id)) continue;
      received.add(id);
      const onDismiss = () => {
        acknowledge([id]).catch(() => received.delete(id));
      };
      showFeedback({ kind: "info", text, lifetime: { mode: "manual", closeButton: true }, onDismiss });
    }
  };
}

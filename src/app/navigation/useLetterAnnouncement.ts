import { useEffect } from "react";
import { compareIds } from "@/core/shared/ids";
import { keyValue } from "@/platform/keyValue";
import { useMailboxStore } from "@/session/mailbox";

/**
 * Opens the unread letters when a new one has come and the user is free for it. Each letter does so once, on this device;
 * who is in the inbox sees them there.
 */
export function useLetterAnnouncement(user: "free" | "busy" | "inInbox"): void {
  const userId = useMailboxStore((state) => state.userId);
  const newest = useMailboxStore(({ unreadItems }) =>
    unreadItems.reduce((latest, { sourceId }) => (sourceId > latest ? sourceId : latest), 0n),
  );
  useEffect(() => {
    if (user === "busy" || newest === 0n) return;
    const key = `ostrel.announcedLetter.${userId}`;
    const remember = () => keyValue.set(key, String(newest));
    let phase: "waiting" | "opening" | "over" = "waiting";
    async function announce() {
      if (user === "inInbox") return remember();
      const announced = await keyValue.get(key);
      if (phase === "over" || (announced && compareIds(announced, String(newest)) >= 0)) return;
      phase = "opening";
      await useMailboxStore.getState().refresh(true);
      if (phase !== "opening") return;
      phase = "over";
      if (useMailboxStore.getState().listVisible) await remember();
    }
    // A device that can't remember shows a letter once more.
    announce().catch(() => undefined);
    return () => {
      // The user has gone on to something else: the list must not open over it.
      if (phase === "opening") useMailboxStore.getState().closeList();
      phase = "over";
    };
  }, [user, userId, newest]);
}

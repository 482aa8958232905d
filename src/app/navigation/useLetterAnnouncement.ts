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
    let isOver = false;
    async function announce() {
      if (user === "inInbox") return remember();
      const announced = await keyValue.get(key);
      if (isOver || (announced && compareIds(announced, String(newest)) >= 0)) return;
      // Nobody has asked for the letters: without a connection they wait for another time, and nothing is said.
      const isCurrent = await useMailboxStore.getState().refresh();
      // The user may have gone on to something else: the list must not open over it.
      if (isOver || !isCurrent) return;
      useMailboxStore.getState().openList();
      if (useMailboxStore.getState().listVisible) await remember();
    }
    // A device that can't remember shows a letter once more.
    announce().catch(() => undefined);
    return () => void (isOver = true);
  }, [user, userId, newest]);
}

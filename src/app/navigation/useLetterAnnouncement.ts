import { useEffect } from "react";
import { compareIds } from "@/core/shared/ids";
import { keyValue } from "@/platform/keyValue";
import { useMailboxStore } from "@/session/account/mailbox";

/**
 * Opens the unread letters when a new one has come and the user isn't busy, once for each letter on this device. A user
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
      // The user hasn't asked for the letters, so a failure isn't shown: they open another time.
      const isCurrent = await useMailboxStore.getState().refresh();
      // The user may have gone on to something else: the list must not open over it.
      if (isOver || !isCurrent) return;
      useMailboxStore.getState().openList();
      if (useMailboxStore.getState().listVisible) await remember();
    }
    // If this can't be stored, the letter is shown once more.
    announce().catch(() => undefined);
    return () => void (isOver = true);
  }, [user, userId, newest]);
}

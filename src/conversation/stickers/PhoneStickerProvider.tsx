import { createContext, useContext, useMemo, useState, type ReactNode } from "react";
import { useStore } from "zustand";
import { useScreenFocused } from "@/slots/seam";
import { createStickerOperations } from "./stickerOperations";

type StickerOperations = Omit<ReturnType<typeof createStickerOperations>, "store">;

type PhoneStickerContextValue = StickerOperations & {
  /** True while the screen with this provider, or one of its pages, is in front. */
  conversationFocused: boolean;
  /** The being whose stickers these are; empty for the user's own. */
  beingId: string;
  /** A deletion or a copy runs. */
  busy: boolean;
};

const PhoneStickerContext = createContext<PhoneStickerContextValue | null>(null);

type PhoneStickerProviderProps = { beingId?: string; children?: ReactNode };

/**
 * Provides one set of stickers to the pages below. Give it a key, because it doesn't follow a change of user or being.
 */
export function PhoneStickerProvider({ beingId = "", children }: PhoneStickerProviderProps) {
  const [operations] = useState(() => createStickerOperations(beingId));
  const { busy } = useStore(operations.store);
  const conversationFocused = useScreenFocused();
  const value = useMemo(
    () => ({ ...operations, beingId, busy, conversationFocused }),
    [operations, beingId, busy, conversationFocused],
  );
  return <PhoneStickerContext value={value}>{children}</PhoneStickerContext>;
}

export function usePhoneStickerContext(): PhoneStickerContextValue {
  const value = useContext(PhoneStickerContext);
  if (!value) throw new Error("Sticker pages need a PhoneStickerProvider around them");
  return value;
}

import { createContext, useContext, useMemo, useState, type ReactNode } from "react";
import { useStore } from "zustand";
import { useScreenFocused } from "@/slots/seam";
import { createStickerOperations } from "./stickerOperations";

type StickerOperations = Omit<ReturnType<typeof createStickerOperations>, "store">;

type PhoneStickerContextValue = StickerOperations & {
  /** The screen that holds the provider, with all its pages, is in front. */
  conversationFocused: boolean;
  /** Whose set it is; empty for the user's own. */
  beingId: string;
  /** A deletion or a copy runs. */
  busy: boolean;
};

const PhoneStickerContext = createContext<PhoneStickerContextValue | null>(null);

type PhoneStickerProviderProps = { beingId?: string; children?: ReactNode };

/** The sticker set of the pages below. Another user or being takes another provider. */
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

import { createContext, useContext, useMemo, type ReactNode } from "react";
import { useStoredSetting } from "@/core/shared/useStoredSetting";
import type { ChatFontSizeLevel } from "../markdown/fontSize";
import { loadChatFontSizeLevel, saveChatFontSizeLevel } from "./chatFontSize";

type ChatFontSize = {
  level: ChatFontSizeLevel;
  /** True once the stored level has been read, or reading it has failed. */
  ready: boolean;
  /** Applies the level at once and rejects when it couldn't be stored. */
  setLevel: (level: ChatFontSizeLevel) => Promise<void>;
};

const ChatFontSizeContext = createContext<ChatFontSize | null>(null);

export function ChatFontSizeProvider({ children }: { children?: ReactNode }) {
  const [level, setLevel] = useStoredSetting(restoreLevel);
  const value = useMemo(
    () => ({
      level: level ?? "standard",
      ready: level !== undefined,
      setLevel: (next: ChatFontSizeLevel) => {
        setLevel(next);
        return saveChatFontSizeLevel(next);
      },
    }),
    [level, setLevel],
  );
  return <ChatFontSizeContext.Provider value={value}>{children}</ChatFontSizeContext.Provider>;
}

const restoreLevel = () =>
  loadChatFontSizeLevel().catch((error: unknown) => {
    console.warn("[OstrelStartup] font-size-restore-failed", error);
    return "standard" as const;
  });

export function useChatFontSize(): ChatFontSize {
  const value = useContext(ChatFontSizeContext);
  if (!value) throw new Error("useChatFontSize must be used inside ChatFontSizeProvider");
  return value;
}

import { createContext, useContext } from "react";
import type { ChatAttachment } from "@/data/projections/chatMessage";

/** What a conversation shares of its player. */
export type VoicePlayback = {
  state: { messageId: string; status: "loading" | "playing" | "paused" } | null;
  toggleAudio: (messageId: string, attachment: ChatAttachment) => void;
  stop: () => void;
};

export const VoicePlaybackContext = createContext<VoicePlayback | null>(null);

/** Null where nothing plays sound. */
export const useVoicePlayback = () => useContext(VoicePlaybackContext);

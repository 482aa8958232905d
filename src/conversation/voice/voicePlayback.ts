import { createContext, useContext } from "react";
import type { ChatAttachment } from "@/data/projections/chatMessage";

/** What the conversation's player offers to its messages. */
export type VoicePlayback = {
  state: { messageId: string; status: "loading" | "playing" | "paused" } | null;
  toggleAudio: (messageId: string, attachment: ChatAttachment) => void;
  stop: () => void;
};

export const VoicePlaybackContext = createContext<VoicePlayback | null>(null);

/** Null on screens without a player. */
export const useVoicePlayback = () => useContext(VoicePlaybackContext);

import { createContext, useContext } from "react";
import type { ChatAttachment } from "@/data/projections/chatMessage";

/** What a message needs of the player that its conversation shares. */
export type VoicePlayback = {
  state: { messageId: string; status: "loading" | "playing" | "paused" } | null;
  toggleAudio: (messageId: string, attachment: ChatAttachment) => void;
};

export const VoicePlaybackContext = createContext<VoicePlayback | null>(null);

/** Null where nothing plays sound. */
export const useVoicePlayback = () => useContext(VoicePlaybackContext);

import type { ChatFontSizeLevel } from "@/conversation/messages";
import { SampleConversation, type SampleMessage } from "../../sampleMessages";

const levels: ChatFontSizeLevel[] = ["small", "compact", "standard", "large", "extraLarge"];

/** Every size of chat text. */
export default function Sizes() {
  return (
    <SampleConversation
      messages={levels.flatMap((fontSizeLevel): SampleMessage[] => [
        { role: "user", text: `${fontSizeLevel}：字够大吗？`, row: { fontSizeLevel } },
        {
          role: "assistant",
          text: "Read me from arm's length. 从一臂之外也能看清吗？\n\n- like **this**",
          thinking: "…",
          thinking_duration_ms: 900,
          row: { fontSizeLevel },
        },
      ])}
    />
  );
}

import { AssistantGenerationDetails, MessagePresentation } from "@/conversation/messages";
import { PresentationIcon } from "@/slots/seam";
import { BeingAvatar } from "@/ui/kit";
import { sampleAttachment, SampleConversation } from "../../sampleMessages";

const voice = sampleAttachment({ file_name: "voice.m4a", mime_type: "audio/mp4", duration_ms: 4100 });
const pixel =
  "data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' width='600' height='400'><rect width='600' height='400' fill='%23d9a58c'/><circle cx='420' cy='150' r='70' fill='%23fbe9d0'/><path d='M0 320 L180 190 L330 300 L460 220 L600 330 V400 H0Z' fill='%23785a68'/></svg>";
const thinking = "She asks for a *name*. Short and warm, nothing from a list. The cat is grey and sleeps in the sink.";

/** What a message can be besides plain text. */
export default function States() {
  return (
    <SampleConversation
      messages={[
        { role: "user", text: "", attachments: [voice] },
        { role: "user", text: "Remind me to call Grandma on Sunday.", attachments: [voice] },
        { role: "user", text: "", attachments: [sampleAttachment({ id: "2" })] },
        {
          role: "user",
          text: "Look who moved in",
          attachments: [sampleAttachment({ id: "3", file_name: "cat.png", mime_type: "image/png", local_uri: pixel })],
        },
        { role: "assistant", thinking, thinking_duration_ms: 2500, recall_count: 12, text: "Sink. Call him *Sink*." },
        { role: "user", text: "This one never arrived.", delivery_status: "failed" },
        { role: "user", text: "This one is on its way.", delivery_status: "sending", row: { onEditSending: () => {} } },
      ]}
    >
      <MessagePresentation
        streaming
        spacing={24}
        data={{
          role: "assistant",
          compact: false,
          showAvatar: true,
          avatar: <BeingAvatar name="Mira" size={28} uiEditable />,
          sender: { name: "Mira", modelName: "" },
          details: (
            <AssistantGenerationDetails
              thinking={thinking}
              thinkingDurationMS={0}
              reasoningEnabled
              inProgress={false}
            />
          ),
          text: "I can see it from here, and I'm *alr",
          actionItems: [],
          timeText: "",
          Icon: PresentationIcon,
        }}
      />
    </SampleConversation>
  );
}

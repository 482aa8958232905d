import type { ReactElement } from "react";
import { ScrollView } from "react-native";
import { ChatSpeechInput } from "@/conversation/voice";
import { SpeechStatus } from "@/conversation/voice/SpeechStatus";
import { applyClientSettings } from "@/core/settings/clientSettings";
import type { ChatTextInputProps } from "@/presentation/input";
import { PresentationScope } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";
import { StagedComposer } from "../../fixtures-data/composer";

applyClientSettings({ mode: "snapshot", revision: "1", items: { speech: { chatAsrEnabled: true } } });

const nothing = async () => undefined;

const recordings = [
  { phase: "preparing", seconds: 0 },
  { phase: "recording", seconds: 7 },
  { phase: "recording", seconds: 7, held: true },
  { phase: "recording", seconds: 7, held: true, givesUp: true },
  { phase: "uploading", seconds: 12 },
  { phase: "upload_failed", seconds: 60 },
  { phase: "upload_failed", seconds: 12, disabled: true },
] as const;

/** The composer while nothing is recorded, and through the life of a recording. */
export default function States() {
  const { colors } = useTheme();
  return (
    <PresentationScope>
      <ScrollView style={{ backgroundColor: colors.surface }} contentContainerStyle={{ paddingVertical: 12 }}>
        {["", "A text needs no voice"].map((draft) => (
          <StagedComposer
            key={draft}
            draft={draft}
            renderInput={(input) => (
              <ChatSpeechInput
                accessToken="token"
                beingId="7"
                draftKey={`gallery:${draft}`}
                active
                disabled={false}
                onStart={() => undefined}
                onSend={async () => false}
              >
                {input as ReactElement<ChatTextInputProps>}
              </ChatSpeechInput>
            )}
          />
        ))}
        {recordings.map((recording) => (
          <StagedComposer
            key={JSON.stringify(recording)}
            draft=""
            renderInput={() => (
              <SpeechStatus
                held={false}
                givesUp={false}
                disabled={false}
                finish={nothing}
                cancel={nothing}
                retry={nothing}
                {...recording}
              />
            )}
          />
        ))}
      </ScrollView>
    </PresentationScope>
  );
}

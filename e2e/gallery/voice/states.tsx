import type { ReactElement } from "react";
import { ScrollView, View } from "react-native";
import { ChatSpeechInput } from "@/conversation/voice";
import { SpeechStatus, UnsentRecording } from "@/conversation/voice/SpeechStatus";
import { applyClientSettings } from "@/core/settings/clientSettings";
import { PresentationScope } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import type { ChatTextInputProps } from "@/ui/input";
import { StagedComposer } from "../../fixtures-data/composer";

applyClientSettings({ mode: "snapshot", revision: "1", items: { speech: { chatAsrEnabled: true } } });

const nothing = async () => undefined;

const recordings = [
  { phase: "preparing", seconds: 0 },
  { phase: "recording", seconds: 7 },
  { phase: "recording", seconds: 7, held: true },
  { phase: "recording", seconds: 7, held: true, givesUp: true },
] as const;

const unsent = [
  { seconds: 60, disabled: false },
  { seconds: 12, disabled: true },
];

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
            renderInput={() => <SpeechStatus held={false} givesUp={false} cancel={nothing} {...recording} />}
          />
        ))}
        {unsent.map((recording) => (
          <View key={JSON.stringify(recording)}>
            <UnsentRecording onRetry={nothing} onDelete={nothing} {...recording} />
            <StagedComposer draft="The field stays" />
          </View>
        ))}
      </ScrollView>
    </PresentationScope>
  );
}

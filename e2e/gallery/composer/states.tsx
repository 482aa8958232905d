/*
 * Collects the composer's states in one scroll view: empty, filled, stoppable, sending disabled,
 * without a user, with an extra action and without attachments. Each state is made by props alone,
 * so they can be compared side by side. The last composer sits on a coloured view inside an
 * enabled `ChatSurfaceProvider`, unlike the others, which stand on the plain surface.
 */
import { ScrollView, View } from "react-native";
import { PresentationScope } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ChatSurfaceProvider } from "@/ui/surface";
import { StagedComposer } from "../../fixtures-data/composer";

/**
 * Spread into two composers: one that also has a draft, and one where the stop is already pending.
 */
const stop = { showStopReply: true, canStopReply: true };

/** The composer while nothing is typed, while a reply runs, and where nothing may be written. */
export default function States() {
  const { colors } = useTheme();
  return (
    <PresentationScope>
      <ScrollView style={{ backgroundColor: colors.surface }} contentContainerStyle={{ paddingVertical: 12 }}>
        <StagedComposer draft="" draftKey="empty" />
        <StagedComposer draft="早上好，今天想聊点什么？" />
        <StagedComposer draft="One more thing" {...stop} />
        <StagedComposer {...stop} stopPending />
        <StagedComposer canSend={false} />
        <StagedComposer canSend={false} activeUserId={null} />
        <StagedComposer placeholder="Message 周念" emptyAction={{ label: "Photos", onPress: () => {} }} />
        <StagedComposer canSend={false} disabledPlaceholder="Connecting…" attachmentsEnabled={false} />
        <ChatSurfaceProvider enabled>
          <View style={{ backgroundColor: "#5E8C8A" }}>
            <StagedComposer draft="" draftKey="over an image" />
          </View>
        </ChatSurfaceProvider>
      </ScrollView>
    </PresentationScope>
  );
}

import { View } from "react-native";
import { MessageMarkdown } from "@/conversation/messages";
import { exists, useTranslation } from "@/core/i18n";
import type { SkinConversationItem, SkinToolStep } from "@/skins/designer/conversation.types";
import { describeStep, isShown, timelineRuns } from "@/skins/designer/timeline";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductDisclosure, ProductText } from "@/ui/kit";
import { SkinMessagePreview } from "./SkinPictures";

type Titles = Record<string, string>;
export const previewPageId = ({ sceneId, stateId }: { sceneId: string; stateId: string }) =>
  stateId ? `${sceneId}:${stateId}` : sceneId;

/** What the designer wrote and did, in its order. */
export function SkinAssistantTimeline({ message, titles = {} }: { message: SkinConversationItem; titles?: Titles }) {
  if (message.events.length === 0) {
    return message.text.trim() ? <MessageMarkdown trimTrailingParagraphSpacing text={message.text} /> : null;
  }
  return (
    <View style={{ gap: 12 }}>
      {timelineRuns(message).map(({ events, previews }) => (
        <View key={events[0]!.id} style={{ gap: previews.length > 0 ? 8 : 0 }}>
          {events
            .filter(isShown)
            .map(({ id, tool, text }) =>
              tool ? (
                <SkinToolStepRow key={id} step={tool} />
              ) : (
                <MessageMarkdown key={id} trimTrailingParagraphSpacing text={text} />
              ),
            )}
          {previews.map((preview, index) => (
            <SkinMessagePreview
              key={index}
              preview={preview}
              title={preview.title || (titles[previewPageId(preview)] ?? "")}
            />
          ))}
        </View>
      ))}
    </View>
  );
}

function SkinToolStepRow({ step }: { step: SkinToolStep }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { icon, action, failure, duration } = describeStep({ t, exists }, step);
  return (
    <View
      accessible
      accessibilityLabel={[action, failure, duration].filter(Boolean).join(" ")}
      className="min-h-7 flex-row items-start gap-2 py-1"
    >
      <View className="pt-0.5">
        <PresentationIcon name={icon} size={15} color={icon === "alert-circle" ? colors.warning : colors.secondary} />
      </View>
      <View className="flex-1">
        <ProductText role="caption" tone="secondary">
          {action}
        </ProductText>
        {failure !== "" && (
          <ProductText role="caption" tone="muted">
            {failure}
          </ProductText>
        )}
      </View>
      <ProductText role="caption" tone="muted" style={{ fontVariant: ["tabular-nums"] }}>
        {duration}
      </ProductText>
    </View>
  );
}

export function SkinInterruptedAttempts({ messages }: { messages: SkinConversationItem[] }) {
  const { t } = useTranslation();
  return (
    <ProductDisclosure title={t("skinStudio.designProcess")}>
      <View style={{ gap: 12 }}>
        {messages.map((message) => (
          <SkinAssistantTimeline key={message.id} message={message} />
        ))}
      </View>
    </ProductDisclosure>
  );
}

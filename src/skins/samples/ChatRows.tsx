import { Image, View } from "react-native";
import {
  formatMessageDate,
  messageGrouping,
  MessagePresentation,
  useChatFontSize,
  type ChatFontSizeLevel,
} from "@/conversation/messages";
import { currentLocale, useTranslation } from "@/core/i18n";
import { firstCharacter } from "@/core/shared/text";
import { useAppStore } from "@/session/store";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";
import type { PreviewConversation } from "../previews/previewConversation";
import { action, ignore } from "./actions";
import { portraits, SampleAvatar } from "./people";

type SampleMessage = PreviewConversation["messages"][number];

const SAMPLE_TIME = Date.UTC(2026, 11, 22, 1, 41);

/** The conversation on every sample page. */
export function useSampleMessages(): SampleMessage[] {
  const { t } = useTranslation();
  return ["first", "second", "third", "fourth"].map((id, index) => ({
    id,
    role: index % 2 === 0 ? "user" : "assistant",
    text: t(`previewSamples.messages.${id}`),
    created_at: SAMPLE_TIME + index * 60_000,
    modelName: t("previewSamples.modelName"),
    attachments: [],
  }));
}

type ChatRowProps = {
  messages: readonly SampleMessage[];
  index: number;
  /** A real conversation instead of the sample. */
  conversation?: PreviewConversation;
  streaming?: boolean;
  fontSizeLevel?: ChatFontSizeLevel;
  /** Whole pages also show the date. */
  withDates?: boolean;
};

/** One message with all that a skin may draw of it. */
export function ChatRow(props: ChatRowProps) {
  const { messages, index, conversation, fontSizeLevel, withDates } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { level } = useChatFontSize();
  const bubbleSkin = useAppStore((state) => state.me?.chatBubbleSkin ?? "");
  const message = messages[index]!;
  const timeZone = conversation?.timeZone ?? "UTC";
  const locale = currentLocale();
  const { showDate, showAvatar, spacing } = messageGrouping(
    message,
    messages[index - 1],
    messages[index + 1],
    timeZone,
    locale,
  );
  const fromUser = message.role === "user";
  const date = conversation ? formatMessageDate(message.created_at, timeZone, locale) : t("previewSamples.date");
  return (
    <>
      {withDates && showDate && (
        <Presentation name="Notice" data={{ kind: "date", text: date, fill: colors.soft, hasBackground: false }} />
      )}
      <MessagePresentation
        spacing={spacing}
        fontSizeLevel={fontSizeLevel ?? level}
        bubbleSkin={bubbleSkin}
        streaming={props.streaming && index === 1}
        data={{
          role: message.role,
          text: message.text,
          compact: false,
          showAvatar,
          avatar: <RowAvatar fromUser={fromUser} conversation={conversation} />,
          sender: {
            name: conversation?.name ?? t("uiStudio.previewName"),
            modelName: message.modelName,
            badge: !conversation && !fromUser && <RecallMark />,
          },
          attachments: <RowAttachments message={message} isSample={!conversation && index === 0} />,
          actionItems: [
            { id: "edit", label: t("message.edit"), icon: "edit-2", onPress: ignore },
            { id: "copy", label: t("message.copy"), icon: "copy", onPress: ignore },
          ],
          Icon: PresentationIcon,
          timeText: "",
        }}
      />
    </>
  );
}

/** Shows that the reply used two memories. */
function RecallMark() {
  const { colors } = useTheme();
  return (
    <View style={{ flexDirection: "row", alignItems: "center", gap: 3 }}>
      <PresentationIcon name="book-open" size={11} color={colors.muted} />
      <ProductText role="caption" tone="muted" style={{ fontSize: 10, lineHeight: 16 }}>
        2
      </ProductText>
    </View>
  );
}

function RowAvatar({ fromUser, conversation }: { fromUser: boolean; conversation?: PreviewConversation }) {
  if (!fromUser) return <SampleAvatar portrait={portraits.mira} size={28} />;
  if (!conversation) return <SampleAvatar portrait={portraits.cat} size={28} />;
  const { userAvatarURI, userName } = conversation;
  const portrait = userAvatarURI ? { uri: userAvatarURI } : undefined;
  return <SampleAvatar portrait={portrait} label={firstCharacter(userName)} size={28} radius={14} />;
}

export function SampleAttachment({ name, size }: { name: string; size: number }) {
  return (
    <Presentation
      name="Attachment"
      data={{
        name,
        sizeLabel: `${Math.ceil(size / 1024)} KB`,
        loading: false,
        available: false,
        open: action(name),
        Icon: PresentationIcon,
      }}
    />
  );
}

function RowAttachments({ message, isSample }: { message: SampleMessage; isSample: boolean }) {
  const { t } = useTranslation();
  if (isSample) return <SampleAttachment name={t("previewSamples.attachmentName")} size={48_000} />;
  if (message.attachments.length === 0) return null;
  return (
    <View style={{ gap: 8 }}>
      {message.attachments.map(({ id, name, size, preview }) =>
        preview ? (
          <Image
            key={id}
            source={{ uri: preview.uri }}
            resizeMode="cover"
            style={{
              width: 160,
              height: Math.min(200, (160 * preview.height) / preview.width),
              borderRadius: 8,
            }}
          />
        ) : (
          <SampleAttachment key={id} name={name} size={size} />
        ),
      )}
    </View>
  );
}

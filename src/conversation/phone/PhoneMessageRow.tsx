import { useUIInteractionLock } from "@ostrel/loom-ui";
import { useRouter } from "expo-router";
import { memo, useEffect, useRef, useState, type ReactNode } from "react";
import { View, type StyleProp, type TextStyle, type ViewStyle } from "react-native";
import {
  BubbleSurface,
  chatBubbleSkinOption,
  chatBubbleSkinStyle,
  PhoneMessageText,
  useBubbleSkin,
} from "@/conversation/messages";
import { ImageAttachmentPreview } from "@/conversation/messages/attachments/ImageAttachmentPreview";
import { defaultBubblePreferences } from "@/conversation/messages/bubble/bubblePreferences";
import { GrowthBubbleStamp } from "@/conversation/messages/bubble/GrowthBubbleStamp";
import {
  MessageSelectionOutline,
  MessageSelectionScope,
  supportsNativeMessageSelection,
} from "@/conversation/messages/selection";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { growthBubbleStamp } from "@/presentation/growth/pictures";
import { Text, UserAvatar } from "@/presentation/kit";
import {
  Presentation,
  PresentationIcon,
  uiRuntime,
  useCustomPresentation,
  useScreenFocused,
} from "@/presentation/seam";
import { useChatSurface } from "@/presentation/surface";
import { useTheme } from "@/presentation/theme";
import { useAppStore } from "@/session/store";
import { PhoneStickerImage } from "../stickers";
import { MessageActionMenu, type MessageMenuController, type MessageMenuItem } from "./menu";
import { PhoneBeingAvatar } from "./PhoneBeingAvatar";
import { PhoneMessageStatus, PhoneQuoteText, StatusButton } from "./PhoneMessageParts";
import { VoiceMessageBubble, type SpeechStatus } from "./VoiceMessageBubble";

/** What a person's message has in common with a being's. */
type PhoneRowMessage = Pick<PhoneModeMessage, "kind" | "role" | "text" | "withdrawn"> &
  Partial<Omit<PhoneModeMessage, "kind" | "role" | "text" | "withdrawn">>;

type RowActions = {
  onQuote?: () => void;
  onKeepsake?: () => void;
  onWithdraw?: () => void;
  onRegenerate?: () => void;
  onRetry?: () => void;
  onFailureDetails?: () => void;
  /** Plays a recording, or reads a text aloud. */
  onSpeak?: () => void;
};

type PhoneMessageRowProps = RowActions & {
  message: PhoneRowMessage;
  being?: BeingIdentity | null;
  menu: MessageMenuController;
  showAvatar: boolean;
  avatar?: ReactNode;
  /** The user's avatar shows with `showAvatar` only. */
  groupUserAvatar?: boolean;
  /** Above the bubble. */
  timeText?: string;
  withdrawnText?: string;
  allowTranscript?: boolean;
  speechStatus?: SpeechStatus;
  stickerAvailable: boolean;
  renderSticker?: (active: boolean) => ReactNode;
  status?: ReactNode;
};

const ACTIONS = [
  "onQuote",
  "onKeepsake",
  "onWithdraw",
  "onRegenerate",
  "onRetry",
  "onFailureDetails",
  "onSpeak",
] as const satisfies (keyof RowActions)[];

/** One message of a phone conversation. Callers may pass new closures with every drawing: only data draws it again. */
export function PhoneMessageRow(props: PhoneMessageRowProps) {
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });
  const [stable] = useState(() => ACTIONS.map((name) => [name, () => latest.current[name]?.()] as const));
  const offered = Object.fromEntries(stable.map(([name, run]) => [name, props[name] && run]));
  return <PhoneMessageContent {...props} {...offered} />;
}

const AVATAR_SIZE = 28;
const avatarBox: ViewStyle = { width: AVATAR_SIZE };

const PhoneMessageContent = memo(function PhoneMessageContent(props: PhoneMessageRowProps) {
  const { message, being, status, onRetry, onFailureDetails } = props;
  const { t } = useTranslation();
  const customBubble = useCustomPresentation(true);
  const withdrawn = message.withdrawn ?? false;
  const fromUser = message.role === "user";
  const isVoice = message.kind === "voice_message";
  const isAbandoned = message.image_status === "abandoned";

  const quote = !withdrawn && message.quote_text && (
    <View className="mb-1.5 mt-1 max-w-full rounded-lg bg-ostrel-soft px-2.5 py-1">
      <PhoneQuoteText text={message.quote_text} role={message.quote_role} beingName={being?.beingName ?? ""} />
    </View>
  );
  const ownStatus = (
    <View className="flex-row flex-wrap justify-end gap-x-5">
      <PhoneMessageStatus
        sending={!isVoice && message.delivery_status === "sending"}
        abandoned={isAbandoned}
        onRetry={message.kind === "image_message" && message.error_code ? onRetry : undefined}
      />
      {!isVoice && Boolean(message.error_code) && !isAbandoned && onFailureDetails && (
        <StatusButton label={t("phone.failureDetails")} onPress={onFailureDetails} />
      )}
    </View>
  );
  return (
    <Presentation
      name="PhoneMessage"
      data={{
        customBubble,
        role: fromUser ? "user" : "assistant",
        kind: message.kind,
        withdrawn,
        showAvatar: props.showAvatar,
        avatar: withdrawn ? undefined : <RowAvatar {...props} />,
        body: (contentStyle, textStyle) => (
          <MessageBody {...props} customBubble={customBubble} contentStyle={contentStyle} textStyle={textStyle} />
        ),
        quote: quote || undefined,
        status: withdrawn ? undefined : (status ?? ownStatus),
      }}
    />
  );
});

function RowAvatar({ message, being, avatar, showAvatar, groupUserAvatar }: PhoneMessageRowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  if (avatar) return avatar;
  if (message.role !== "user") {
    return (
      <View style={avatarBox}>
        {showAvatar && <PhoneBeingAvatar being={being} size={AVATAR_SIZE} shape="circle" />}
      </View>
    );
  }
  const own = (!groupUserAvatar || showAvatar) && (
    <UserAvatar
      uiEditable
      size={AVATAR_SIZE}
      accessibilityLabel={t("settings.personalization")}
      onPress={() => router.navigate({ pathname: "/settings/personalization", params: { source: "phone" } })}
    />
  );
  return groupUserAvatar ? <View style={avatarBox}>{own}</View> : own;
}

type MessageBodyProps = PhoneMessageRowProps & {
  customBubble: boolean;
  contentStyle?: ViewStyle;
  textStyle: TextStyle;
};

function MessageBody(props: MessageBodyProps) {
  const { message, timeText, onSpeak, onWithdraw, onFailureDetails, contentStyle, textStyle } = props;
  const { t } = useTranslation();
  const accessToken = useAppStore((state) => state.accessToken) ?? "";
  const look = useBubbleLook(props);
  const fromUser = message.role === "user";
  const items = menuItems(props, t);
  if (message.withdrawn) {
    return (
      <Text className="py-1 font-geist text-[12px]/[18px] text-ostrel-muted">
        {props.withdrawnText ?? t("phone.withdrawn")}
      </Text>
    );
  }

  const content = () => {
    switch (message.kind) {
      case "voice_message": {
        const hasFailed = Boolean(message.error_code) || message.delivery_status === "failed";
        const showsFailure = fromUser && message.image_status !== "abandoned" && hasFailed;
        return (
          <VoiceMessageBubble
            controller={props.menu}
            durationMs={message.duration_ms ?? 0}
            transcript={message.transcript}
            allowTranscript={props.allowTranscript}
            status={props.speechStatus}
            onPlay={onSpeak}
            bubbleStyle={look.style}
            onFailurePress={showsFailure ? onFailureDetails : undefined}
            action={onWithdraw && { label: t("phone.withdraw"), onPress: onWithdraw }}
          />
        );
      }
      case "sticker_message":
        return (
          <BubbleWithMenu {...props} items={items} look={look}>
            {(active) =>
              props.renderSticker?.(active) ?? (
                <PhoneStickerImage
                  mode="message"
                  being={!fromUser}
                  stickerId={message.sticker_id ?? ""}
                  available={props.stickerAvailable}
                  active={active}
                />
              )
            }
          </BubbleWithMenu>
        );
      case "image_message": {
        if (!message.attachment) break;
        const { borderRadius, backgroundColor } = contentStyle ?? {};
        const previewStyle = contentStyle && { borderRadius, backgroundColor: backgroundColor as string };
        return (
          <ImageAttachmentPreview
            accessToken={accessToken}
            attachment={message.attachment}
            previewStyle={previewStyle}
            renderTrigger={(picture, open) => (
              <BubbleWithMenu {...props} items={items} look={look} onPress={open} bare>
                {picture}
              </BubbleWithMenu>
            )}
          />
        );
      }
    }
    return (
      <BubbleWithMenu {...props} items={items} look={look}>
        <TextBesideStamp assetKey={look.skin} user={fromUser}>
          <PhoneMessageText text={message.text} style={textStyle} actions={items} />
        </TextBesideStamp>
      </BubbleWithMenu>
    );
  };
  return (
    <View style={{ maxWidth: "100%", alignItems: fromUser ? "flex-end" : "flex-start" }}>
      {timeText ? (
        <Text
          className="min-h-6 font-geist text-[11px]/[20px] text-ostrel-muted"
          style={{ fontVariant: ["tabular-nums"] }}
        >
          {timeText}
        </Text>
      ) : null}
      {content()}
    </View>
  );
}

type BubbleLook = { skin: string; style: ViewStyle };

/** What the being has earned, else the user's chosen bubble; a being wears a quiet one unless the choice is a real skin. */
function useBubbleLook({ message, being, customBubble }: MessageBodyProps): BubbleLook {
  const { colors } = useTheme();
  const { fill } = useChatSurface();
  const worn = useBubbleSkin(being?.beingId);
  const skin = customBubble ? "" : worn;
  const isSkinned = message.role === "user" || chatBubbleSkinOption(skin).id !== "";
  const style: ViewStyle = isSkinned
    ? chatBubbleSkinStyle(skin, colors, fill, message.role === "user" ? "user" : "assistant")
    : { borderRadius: 16, borderWidth: 1, borderColor: colors.border, backgroundColor: fill(colors.soft) };
  return { skin, style };
}

function menuItems(props: PhoneMessageRowProps, t: (key: string) => string): (MessageMenuItem & { name: string })[] {
  const { message, speechStatus, onSpeak, onRegenerate, onQuote, onKeepsake, onWithdraw } = props;
  const speech = { loading: "speechLoading", playing: "speechPause", paused: "speechResume" } as const;
  const speaks = message.role !== "user" && message.kind === "text_message";
  const entries = [
    [speechStatus ? speech[speechStatus] : "speechRead", "volume-2", speaks ? onSpeak : undefined],
    ["regenerate", "refresh-cw", onRegenerate],
    ["quoteMessage", "message-circle", onQuote],
    ["multiSelect", "check-square", onKeepsake],
    ["withdraw", "corner-up-left", message.role === "user" ? onWithdraw : undefined],
  ] as const;
  return entries.flatMap(([name, icon, onPress]) =>
    onPress ? { name, label: t(`phone.${name}`), icon: <MenuIcon name={icon} />, onPress } : [],
  );
}

function MenuIcon({ name }: { name: string }) {
  const { colors } = useTheme();
  return <PresentationIcon name={name} size={20} color={colors.messageMenu.foreground} />;
}

type BubbleWithMenuProps = Omit<MessageBodyProps, "onPress"> & {
  items: MessageMenuItem[];
  look: BubbleLook;
  onPress?: () => void;
  /** The content fills the bubble to its edges. */
  bare?: boolean;
  /** A function draws content without a bubble. */
  children: ReactNode | ((active: boolean) => ReactNode);
};

function BubbleWithMenu(props: BubbleWithMenuProps) {
  const { message, menu, items, look, bare, onPress, customBubble, contentStyle, children } = props;
  const { t } = useTranslation();
  const focused = useScreenFocused();
  const [open, setOpen] = useState(false);
  useUIInteractionLock(uiRuntime, open && focused);
  const isText = message.kind === "text_message";
  const shape: StyleProp<ViewStyle> = customBubble
    ? contentStyle
    : [look.style, bare ? { padding: 0, paddingBottom: 0, borderWidth: 0, overflow: "hidden" } : bubblePadding];
  const outlineShape = customBubble ? (contentStyle ?? {}) : look.style;
  return (
    <MessageSelectionScope>
      <MessageActionMenu
        controller={menu}
        items={items}
        active={focused}
        disabled={items.length === 0}
        accessibilityLabel={t("phone.closeMessageMenu")}
        onOpenChange={setOpen}
        selectableContent={isText}
        nativeSelectionMenu={isText && supportsNativeMessageSelection}
        onPress={onPress}
        pressAccessibilityLabel={t("message.previewImage", { name: message.attachment?.file_name ?? "" })}
      >
        {typeof children === "function" ? (
          <>
            {children(false)}
            <MessageSelectionOutline active={open} shape={{ borderRadius: 12 }} />
          </>
        ) : (
          <BubbleSurface preferences={customBubble ? defaultBubblePreferences : undefined} style={shape}>
            {children}
            {!customBubble && <GrowthBubbleStamp assetKey={look.skin} user={message.role === "user"} />}
            <MessageSelectionOutline active={open} shape={outlineShape} />
          </BubbleSurface>
        )}
      </MessageActionMenu>
    </MessageSelectionScope>
  );
}

const bubblePadding: ViewStyle = { paddingHorizontal: 14, paddingVertical: 9, paddingBottom: 9 };

type TextBesideStampProps = { assetKey: string; user: boolean; children: ReactNode };

/** Leaves the corner of a growth bubble to its stamp: beside a short text, and below one that fills its lines. */
function TextBesideStamp({ assetKey, user, children }: TextBesideStampProps) {
  if (!growthBubbleStamp(assetKey)) return children;
  const corner = <View style={[stampCorner, user && { marginLeft: "auto" }]} />;
  return (
    <View style={{ flexDirection: "row", flexWrap: user ? "wrap" : "wrap-reverse" }}>
      {!user && corner}
      {/* In a row, a browser lets a text be as wide as its longest word. */}
      <View style={{ maxWidth: "100%" }}>{children}</View>
      {user && corner}
    </View>
  );
}

const stampCorner: ViewStyle = { width: 30, height: 21 };

/*
 * Draws one message of a shared page, and the avatar beside it. The source of the message's
 * reference first decides whether the scope is that of a chat or of a phone conversation; inside
 * the scope, a custom presentation takes over if there is one, and otherwise a plain bubble is
 * drawn here. Avatar and images arrive as finished elements. Pictures are reported to the page
 * through pictureLoads, since the page may only be exported once they have been drawn.
 */
import type { ReactNode } from "react";
import { View, type ViewStyle } from "react-native";
import {
  BubbleSurface,
  chatBubbleSkinStyle,
  GrowthBubbleStamp,
  isPlainBubble,
  MessagePresentation,
  PhoneMessageText,
  useChatFontSize,
} from "@/conversation/messages";
import { defaultBubblePreferences } from "@/conversation/messages/bubble/bubblePreferences";
import { useTranslation } from "@/core/i18n";
import type { KeepsakeMaterial } from "@/core/rpc/gen/companion/v1/companion_pb";
import { Presentation, PresentationScope, useCustomPresentation } from "@/slots/seam";
import { contentHeight, useTheme } from "@/slots/theme";
import { growthBubbleStamp } from "@/ui/growth/pictures";
import { BeingAvatar, Text, UserAvatar } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import { PagePicture, usePictureLoad } from "./pictureLoads";

type KeepsakeShareMessageProps = {
  material: KeepsakeMaterial;
  /** Id of the conversation's bubble skin. */
  skin: string;
  avatar: ReactNode;
  /** The message's pictures, as elements. */
  images: ReactNode;
};

/** One message of a shared page, in the look of the conversation that it comes from. */
export function KeepsakeShareMessage(props: KeepsakeShareMessageProps) {
  // A material without a reference counts as a phone message, both here and in Message, so that
  // the scope and the chosen layout agree.
  const isChat = props.material.reference?.source === "chat";
  return (
    <PresentationScope
      pageKind={isChat ? "chat" : "phone-conversation"}
      systemBars={false}
      style={contentHeight}
      pointerEvents="none"
    >
      <Message {...props} />
    </PresentationScope>
  );
}

/**
 * Any role other than "user" is drawn as the assistant's.
 */
const roleOf = ({ role }: KeepsakeMaterial) => (role === "user" ? "user" : "assistant");

/**
 * A component of its own so that useCustomPresentation is called below PresentationScope. A hook
 * in the component that renders the scope can't see what the scope provides.
 */
function Message(props: KeepsakeShareMessageProps) {
  const { material } = props;
  const isSkinned = useCustomPresentation(true);
  if (!isSkinned) return <PlainMessage {...props} />;
  return material.reference?.source === "chat" ? <SkinnedChatMessage {...props} /> : <SkinnedPhoneMessage {...props} />;
}

function SpeakerName({ material, style }: { material: KeepsakeMaterial; style?: ViewStyle }) {
  const { t } = useTranslation();
  const textAlign = material.role === "user" ? "right" : "left";
  return (
    <View style={[{ marginBottom: 4 }, style]}>
      <Text className="font-geist-medium text-[12px]/[16px] text-ostrel-secondary" style={{ textAlign }}>
        {material.actorName || t("growth.me")}
      </Text>
    </View>
  );
}

/**
 * The name line is added here only for the user. For the other side the name is passed in sender
 * alone, and showing it is up to the presentation.
 */
function SkinnedChatMessage({ material, avatar, images }: KeepsakeShareMessageProps) {
  const { t } = useTranslation();
  const { level } = useChatFontSize();
  const role = roleOf(material);
  const name = material.actorName || t("growth.me");
  return (
    <>
      {role === "user" && <SpeakerName material={material} />}
      <MessagePresentation
        locked
        fontSizeLevel={level}
        spacing={0}
        data={{
          role,
          text: material.text,
          compact: false,
          showAvatar: true,
          avatar,
          sender: { name, modelName: "" },
          attachments: images,
        }}
      />
    </>
  );
}

/**
 * Unlike in a chat, the name line is drawn for both sides. The kind depends on the reference's
 * source, not on whether there are images.
 */
function SkinnedPhoneMessage({ material, avatar, images }: KeepsakeShareMessageProps) {
  return (
    <>
      <SpeakerName material={material} style={{ paddingHorizontal: 42 }} />
      <Presentation
        name="PhoneMessage"
        locked
        data={{
          role: roleOf(material),
          customBubble: true,
          kind: material.reference?.source === "phone_image" ? "image_message" : "text_message",
          withdrawn: false,
          showAvatar: true,
          avatar,
          // With text, the images go inside the bubble, below the text. Without text they stand
          // alone, so that no empty bubble is drawn.
          body: (bubbleStyle, textStyle) =>
            material.text ? (
              <BubbleSurface preferences={defaultBubblePreferences} style={bubbleStyle}>
                <PhoneMessageText text={material.text} style={textStyle} />
                {images}
              </BubbleSurface>
            ) : (
              images
            ),
        }}
      />
    </>
  );
}

function PlainMessage({ material, skin, avatar, images }: KeepsakeShareMessageProps) {
  const fromUser = material.role === "user";
  const alignItems = fromUser ? "flex-end" : "flex-start";
  const bubble = useBubbleStyle(skin, fromUser);
  // The stamp is registered only if it will be drawn, which takes both text and a skin that has a
  // stamp. Registering one that never loads would keep the page's pending set from emptying, and
  // onLoaded would never be called.
  const stamp = usePictureLoad(material.text !== "" && growthBubbleStamp(skin) !== undefined);
  return (
    <View style={{ flexDirection: fromUser ? "row-reverse" : "row", alignItems: "flex-start", gap: 8 }}>
      {avatar}
      <View style={{ maxWidth: "88%", flexShrink: 1, alignItems }}>
        <SpeakerName material={material} />
        {material.text !== "" && (
          <BubbleSurface
            preferences={defaultBubblePreferences}
            style={[{ paddingHorizontal: 14, paddingVertical: 12 }, bubble]}
          >
            <PhoneMessageText text={material.text} style={{ fontSize: 14, lineHeight: 24 }} />
            <GrowthBubbleStamp assetKey={skin} user={fromUser} {...stamp} />
          </BubbleSurface>
        )}
        {images}
      </View>
    </View>
  );
}

function useBubbleStyle(skin: string, fromUser: boolean): ViewStyle {
  const { colors } = useTheme();
  const { mist } = useChatSurface();
  if (!isPlainBubble(skin)) {
    return chatBubbleSkinStyle(skin, colors, mist, fromUser ? "user" : "assistant");
  }
  // The top corner on the speaker's side is tighter, 4 instead of 16: the right one for the user,
  // the left one otherwise. The fill goes through mist, so it follows the surrounding chat
  // surface.
  return {
    borderRadius: 16,
    [fromUser ? "borderTopRightRadius" : "borderTopLeftRadius"]: 4,
    backgroundColor: mist(fromUser ? colors.plainBubble.user : colors.surfaceRaised),
  };
}

type KeepsakeShareAvatarProps = {
  /** A picture on this device; empty for none. */
  uri: string;
  material: KeepsakeMaterial;
  beingId: string;
  symbol: string;
  /** True for the assistant, which shows the app's logo. */
  brand: boolean;
};

/**
 * The avatar components get no load callbacks here, so an invisible PagePicture of the same uri
 * makes the page wait for the picture. With an empty uri it isn't mounted, and nothing is waited
 * for. Its absolute position keeps it from taking up room.
 */
export function KeepsakeShareAvatar({ uri, material, beingId, symbol, brand }: KeepsakeShareAvatarProps) {
  const isChat = material.reference?.source === "chat";
  return (
    <View>
      {uri !== "" && (
        <PagePicture source={{ uri }} style={{ position: "absolute", width: 28, height: 28, opacity: 0 }} />
      )}
      {material.role === "user" ? (
        <UserAvatar size={28} previewUri={uri} hideImage={!uri} label={material.actorName || undefined} />
      ) : (
        <BeingAvatar
          beingId={beingId}
          size={28}
          shape={isChat ? "rounded" : "circle"}
          previewUri={uri}
          symbol={symbol}
          name={material.actorName}
          fallback={brand ? "brand" : undefined}
        />
      )}
    </View>
  );
}

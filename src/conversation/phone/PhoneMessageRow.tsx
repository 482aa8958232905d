import { useRouter } from "expo-router";
import { memo, useEffect, useRef, useState } from "react";
import { View, type ViewStyle } from "react-native";
import { useTranslation } from "@/core/i18n";
import { Presentation, useCustomPresentation } from "@/slots/seam";
import { UserAvatar } from "@/ui/kit";
import { PhoneBeingAvatar } from "./PhoneBeingAvatar";
import { PhoneMessageBody, type PhoneRowProps, type RowActions } from "./PhoneMessageBody";
import { PhoneMessageStatus, StatusButton } from "./PhoneMessageStatus";
import { PhoneQuoteText } from "./PhoneQuoteText";

const ACTIONS = [
  "onQuote",
  "onKeepsake",
  "onWithdraw",
  "onRegenerate",
  "onRetry",
  "onFailureDetails",
  "onSpeak",
] as const satisfies (keyof RowActions)[];

/**
 * One message of a phone conversation. Callers may pass new functions each time: the row is only redrawn when its data
 * changes.
 */
export function PhoneMessageRow(props: PhoneRowProps) {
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

const PhoneMessageContent = memo(function PhoneMessageContent(props: PhoneRowProps) {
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
        sending={message.delivery_status === "sending"}
        waiting={props.waiting}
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
          <PhoneMessageBody {...props} customBubble={customBubble} contentStyle={contentStyle} textStyle={textStyle} />
        ),
        quote: quote || undefined,
        status: withdrawn ? undefined : (status ?? ownStatus),
      }}
    />
  );
});

function RowAvatar({ message, being, avatar, showAvatar, groupUserAvatar }: PhoneRowProps) {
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

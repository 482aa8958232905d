import { Pressable, View } from "react-native";
import { PhoneBeingAvatar } from "@/conversation/phone/PhoneBeingAvatar";
import { MessageViewport } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { Presentation, PresentationIcon, useCustomPresentation } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";

type FriendRequestProps = {
  being: BeingIdentity;
  /** The being's name at the time of its request. */
  beingName: string;
  scopeKey: string;
  accepting: boolean;
  onAccept: () => void;
};

const onlyRow = [{ id: "request" }];

/** Shown instead of the conversation until the user has accepted the being's friend request. */
export function FriendRequest({ being, beingName, scopeKey, accepting, onAccept }: FriendRequestProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { enabled: hasBackground, fill } = useChatSurface();
  const customBubble = useCustomPresentation(true);
  const accept = t(accepting ? "phone.acceptingFriend" : "phone.acceptFriend");

  const card = (
    <View
      className="min-w-56 overflow-hidden rounded-2xl"
      style={
        customBubble ? undefined : { borderWidth: 1, borderColor: colors.border, backgroundColor: fill(colors.soft) }
      }
    >
      <Text className="px-4 py-3 font-geist text-[14px]/[21px] text-ostrel-ink">
        {t("phone.friendRequestMessage", { name: beingName || being.beingName || "Being" })}
      </Text>
      <View className="mx-4 h-px bg-ostrel-border" />
      <View className="gap-3 px-4 py-3">
        <Text className="font-geist text-[12px]/[18px] text-ostrel-secondary">{t("phone.friendRequestStatus")}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={accept}
          aria-busy={accepting}
          disabled={accepting}
          onPress={onAccept}
          className="min-h-11 flex-row items-center justify-center gap-2 rounded-full bg-ostrel-accent-solid px-4 active:opacity-65"
          style={accepting ? { opacity: 0.6 } : undefined}
        >
          <PresentationIcon name="user-check" size={16} color={colors.onAccent} />
          <Text className="font-geist-medium text-[14px]/[20px]" style={{ color: colors.onAccent }}>
            {accept}
          </Text>
        </Pressable>
      </View>
    </View>
  );
  return (
    <MessageViewport
      scopeKey={scopeKey}
      data={onlyRow}
      itemKey={({ id }) => id}
      initialFollow={false}
      contentContainerStyle={{ padding: 16, gap: 12 }}
      renderItem={() => (
        <View className="gap-4">
          <Presentation
            name="Notice"
            data={{ kind: "date", text: t("phone.today"), fill: fill(colors.accentSoft), hasBackground }}
          />
          <Presentation
            name="PhoneMessage"
            data={{
              customBubble,
              role: "assistant",
              kind: "friend_request",
              withdrawn: false,
              showAvatar: true,
              avatar: <PhoneBeingAvatar being={being} size={30} cornerRadius={9} />,
              body: () => card,
            }}
          />
          <Text className="text-center font-geist text-[12px]/[18px] text-ostrel-muted">
            {t("phone.friendAcceptedHint")}
          </Text>
        </View>
      )}
    />
  );
}

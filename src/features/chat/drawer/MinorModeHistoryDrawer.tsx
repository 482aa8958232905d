import { Pressable, View } from "react-native";
import { PressableScale } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { PresentationIcon } from "@/slots/seam";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { Text, UserAvatar } from "@/ui/kit";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { useLeaveFor } from "./useLeaveFor";

type MinorModeHistoryDrawerProps = {
  being: BeingIdentity | null;
  userLabel: string;
  onClose: () => void;
  onNewChat: (beingId: string) => void;
};

/** In minor mode there is one being to talk to and no history. */
export function MinorModeHistoryDrawer({ being, userLabel, onClose, onNewChat }: MinorModeHistoryDrawerProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const leaveFor = useLeaveFor(onClose);
  return (
    <View className="flex-1 px-3 pt-2">
      <View className="mb-3 min-h-11 flex-row items-center gap-2">
        <OstrelLogo size={30} />
        <IdentityAvatar being={being} size={28} />
        <Text numberOfLines={1} className="flex-1 font-geist-semibold text-[14px]/[20px] text-ostrel-ink">
          {beingNameOf(being)}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("common.close")}
          onPress={onClose}
          className="h-11 w-11 items-center justify-center active:opacity-65"
        >
          <PresentationIcon name="sidebar" size={20} color={colors.secondary} />
        </Pressable>
      </View>
      <PressableScale
        accessibilityRole="button"
        onPress={() => {
          onClose();
          if (being) onNewChat(being.beingId);
        }}
      >
        <View className="min-h-11 flex-row items-center gap-3 rounded-xl border border-ostrel-border bg-ostrel-surface-raised px-3 py-1.5">
          <PresentationIcon name="edit" size={18} color={colors.ink} />
          <Text className="flex-1 font-geist-medium text-[14px]/[20px] text-ostrel-ink">
            {t("chat.newConversation")}
          </Text>
        </View>
      </PressableScale>
      <View className="flex-1" />
      <Pressable
        accessibilityRole="button"
        onPress={leaveFor("/settings")}
        className="min-h-14 flex-row items-center gap-3 rounded-xl px-3 py-2 active:bg-ostrel-hover"
      >
        <PresentationIcon name="settings" size={19} color={colors.secondary} />
        <View className="flex-1">
          <Text className="font-geist-medium text-[14px]/[20px] text-ostrel-ink">{t("chat.accountMenu.settings")}</Text>
          <Text numberOfLines={1} className="font-geist text-[12px]/[17px] text-ostrel-secondary">
            {t("chat.accountMenu.settingsDescription")}
          </Text>
        </View>
        <PresentationIcon name="chevron-right" size={16} color={colors.muted} />
      </Pressable>
      <View className="mt-1 min-h-[58px] flex-row items-center gap-3 border-t border-ostrel-border px-1 py-2">
        <UserAvatar size={38} />
        <Text numberOfLines={1} className="flex-1 font-geist-medium text-[14px]/[20px] text-ostrel-ink">
          {userLabel || t("chat.defaultUserName")}
        </Text>
      </View>
    </View>
  );
}

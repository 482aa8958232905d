/*
 * Opens a sheet when the account has a level that it hasn't acknowledged. The store says whether
 * there is news, a local key hides what was just closed, and `useNoticeOpen` has the last word on
 * when the sheet shows.
 */
import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { hasUnseenLevel, useGrowthStore } from "@/session/account/growth";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { IconButton, ProductText } from "@/ui/kit";
import { ProductBottomSheet, useNoticeOpen, type NoticeTime } from "@/ui/sheets";

/** Announces a new level once. The server remembers that the user has closed the notice. */
export function GrowthUpgradeNotice(time: NoticeTime) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { userId, state, mutate } = useGrowthStore();
  const [dismissed, setDismissed] = useState("");
  // Joins account and level, as in "u1:4". Closing the notice for level 4 therefore doesn't hide
  // level 5 or the notice of another account.
  const key = `${userId}:${state?.level ?? 0}`;
  const isNews = hasUnseenLevel(state) && dismissed !== key;
  const isOpen = useNoticeOpen(isNews, time);

  function close() {
    // Hides the sheet at once, without waiting for the server. If the request fails, the sheet
    // stays closed for as long as this component is mounted.
    setDismissed(key);
    if (state) void mutate((client) => client.acknowledgeGrowth({ seenLevel: state.level }));
  }

  return (
    <ProductBottomSheet
      visible={isOpen}
      layout="content"
      topCornerRadius={22}
      panelClassName="w-full rounded-t-[22px] bg-ostrel-surface-raised"
      onClose={close}
    >
      <View className="flex-row items-center gap-3 pb-6 pl-6 pr-3 pt-1">
        <PresentationIcon name="gift" size={23} color={colors.accent} />
        <ProductText
          role="title"
          accessibilityRole="header"
          className="flex-1"
          style={{ fontSize: 20, lineHeight: 28 }}
        >
          {t("growth.upgrade", { level: state?.level ?? 0 })}
        </ProductText>
        <IconButton icon="x" label={t("common.close")} size={18} tone="secondary" onPress={close} />
      </View>
    </ProductBottomSheet>
  );
}

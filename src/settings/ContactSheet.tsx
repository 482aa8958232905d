import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { copyText } from "@/messages/copyText";
import { ProductText } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { ProductBottomSheet } from "@/presentation/sheets";
import { useTheme } from "@/presentation/theme";

type ContactSheetProps = { visible: boolean; officialQQGroups: string[]; onClose: () => void };

/** How to reach the people behind the service. */
export function ContactSheet({ visible, officialQQGroups, onClose }: ContactSheetProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const settingsReady = useClientSettings((state) => state.ready);
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      maxHeight="75%"
      panelClassName="rounded-t-3xl border-t border-ostrel-border bg-ostrel-surface-raised shadow-xl"
      contentContainerClassName="gap-4 px-5 pb-6"
      onClose={onClose}
      header={
        <View className="flex-row items-center gap-3 px-5 pb-3">
          <View className="size-10 items-center justify-center rounded-2xl bg-ostrel-accent-soft">
            <PresentationIcon name="message-circle" size={20} color={colors.accent} />
          </View>
          <ProductText role="heading" className="flex-1">
            {t("chat.contact.title")}
          </ProductText>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t("chat.contact.close")}
            onPress={onClose}
            className="size-11 items-center justify-center rounded-full active:opacity-65"
          >
            <PresentationIcon name="x" size={20} color={colors.secondary} />
          </Pressable>
        </View>
      }
    >
      <ProductText tone="secondary">{t("chat.contact.descriptionWithoutRewards")}</ProductText>
      {officialQQGroups.length > 0 ? (
        <OfficialQQGroupList groups={officialQQGroups} />
      ) : (
        <ProductText tone="muted">{t(settingsReady ? "chat.contact.empty" : "chat.contact.loading")}</ProductText>
      )}
    </ProductBottomSheet>
  );
}

export function OfficialQQGroupList({ groups }: { groups: string[] }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View className="gap-2">
      <ProductText role="caption" tone="muted">
        {t("chat.contact.groupIntro")}
      </ProductText>
      {groups.map((group, place) => (
        <View key={`${place}:${group}`} className="flex-row items-center rounded-2xl bg-ostrel-soft py-1 pl-4 pr-1">
          <ProductText role="heading" selectable className="flex-1">
            {group}
          </ProductText>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t("chat.contact.copy")}
            onPress={() => void copyText(group)}
            className="size-11 items-center justify-center rounded-xl active:opacity-65"
          >
            <PresentationIcon name="copy" size={18} color={colors.secondary} />
          </Pressable>
        </View>
      ))}
    </View>
  );
}

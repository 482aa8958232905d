/*
 * Lists the official groups in a bottom sheet, each with a button that copies it. The caller
 * supplies the groups and owns the visibility, so closing is only reported through onClose. For an
 * empty list, the ready flag of the client settings chooses between a loading text and an empty
 * text.
 */
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { copyText } from "../copyText";
import { IconBadge, ProductText } from "../kit";
import { PresentationIcon } from "../seam";
import { useTheme } from "../theme";
import { ProductBottomSheet, SheetHead } from ".";

type ContactSheetProps = { visible: boolean; officialQQGroups: string[]; onClose: () => void };

/** How to reach the people behind the service. */
export function ContactSheet({ visible, officialQQGroups, onClose }: ContactSheetProps) {
  const { t } = useTranslation();
  // Matters only while the list is empty: until it is true, the sheet says that it is loading, not
  // that there are no groups.
  const settingsReady = useClientSettings((state) => state.ready);
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      maxHeight="75%"
      contentContainerClassName="gap-4 px-5 pb-6"
      onClose={onClose}
      header={
        <SheetHead
          title={t("chat.contact.title")}
          leading={<IconBadge name="message-circle" size={44} />}
          closeLabel={t("chat.contact.close")}
          onClose={onClose}
        />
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

/**
 * The key joins position and text, so that a group listed twice stays distinct: 123 at places 0
 * and 1 gives 0:123 and 1:123. The copy button passes on exactly the string that is displayed.
 */
function OfficialQQGroupList({ groups }: { groups: string[] }) {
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

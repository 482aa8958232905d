/*
 * Lists the QQ groups through which users can get in touch, each with a button that copies it. The
 * groups come from the owner, while the client settings tell only whether an empty list is final.
 * The sheet leaves closing to the owner through `onClose`.
 */
import { View } from "react-native";
import { copyText } from "@/core/feedback/copyText";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { IconBadge, IconButton, ProductText } from "../kit";
import { ProductBottomSheet, SheetHead } from ".";

type ContactSheetProps = { visible: boolean; officialQQGroups: string[]; onClose: () => void };

/** How to reach the people behind the service. */
export function ContactSheet({ visible, officialQQGroups, onClose }: ContactSheetProps) {
  const { t } = useTranslation();
  // Matters only while there are no groups: before the settings are known the sheet says that it
  // is loading, afterwards that there is nothing to show. Without this, a slow start would look
  // like a missing contact.
  const settingsReady = useClientSettings((state) => state.isKnown);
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
 * Expects at least one group, since the introduction is shown regardless. Each key joins position
 * and text, so a group listed twice still gets distinct keys, such as "0:123" and "1:123".
 */
function OfficialQQGroupList({ groups }: { groups: string[] }) {
  const { t } = useTranslation();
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
          <IconButton
            icon="copy"
            label={t("chat.contact.copy")}
            size={18}
            tone="secondary"
            onPress={() => void copyText(group)}
          />
        </View>
      ))}
    </View>
  );
}

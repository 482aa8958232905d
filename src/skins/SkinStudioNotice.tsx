import { View } from "react-native";
import { create } from "zustand";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useTheme } from "@/slots/theme";

/** Set by `skins/workspace`, and shown beside every entry that leads to the skins. */
export const useSkinAttention = create<{ isNeeded: boolean }>()(() => ({ isNeeded: false }));

/**
 * A dot beside the entry to the skins while a skin needs the user's attention. Client settings can hide that entry, and
 * the dot with it.
 */
export function SkinStudioNotice() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isNeeded = useSkinAttention((state) => state.isNeeded);
  const isStudioOpen = useClientSettings(({ values }) => values.contact.showSkinStudioEntry !== false);
  if (!isNeeded || !isStudioOpen) return null;
  return (
    <View
      accessible
      accessibilityLabel={t("skinStudio.updateNotice")}
      style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: colors.danger }}
    />
  );
}

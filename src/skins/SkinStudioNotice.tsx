import { View } from "react-native";
import { create } from "zustand";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useTheme } from "@/slots/theme";

/** Set by the skins, and shown wherever a way leads to them. */
export const useSkinAttention = create<{ isNeeded: boolean }>()(() => ({ isNeeded: false }));

/** A dot beside the entry of the skins while one of them needs the user's attention, and they can give it. */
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

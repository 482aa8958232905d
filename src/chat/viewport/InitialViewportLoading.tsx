import { StyleSheet, View } from "react-native";

import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/presentation/theme";

/** Stands in for the newest rows until the list has found its place. */
export function InitialViewportLoading() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const bar = { height: 16, borderRadius: 8, backgroundColor: colors.soft };
  return (
    <View accessible accessibilityRole="progressbar" accessibilityLabel={t("common.loading")} style={styles.layer}>
      <View style={[bar, { width: "46%", height: 40, borderRadius: 16, alignSelf: "flex-end" }]} />
      <View style={bar} />
      <View style={[bar, { width: "62%" }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, justifyContent: "flex-end", gap: 12, padding: 20, pointerEvents: "none" },
});

import { useContext } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useTranslation } from "@/core/i18n";
import { QUIET_MS, useHasLasted } from "@/core/shared/useHasLasted";
import { useTheme } from "@/slots/theme";
import { ChatKeyboardContext } from "./chatKeyboardContext";

const PADDING = 20;

/** Shown until the list has found its place. Most lists find it before the loading bars would appear. */
export const InitialViewportLoading = () => useHasLasted(QUIET_MS) && <LoadingBars />;

function LoadingBars() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const bottomInset = useContext(ChatKeyboardContext)?.bottomInset;
  const aboveComposer = useAnimatedStyle(() => ({ paddingBottom: PADDING + (bottomInset?.value ?? 0) }));
  const bar = { height: 16, borderRadius: 8, backgroundColor: colors.soft };
  return (
    <Animated.View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={t("common.loading")}
      style={[styles.layer, aboveComposer]}
    >
      <View style={[bar, { width: "46%", height: 40, borderRadius: 16, alignSelf: "flex-end" }]} />
      <View style={bar} />
      <View style={[bar, { width: "62%" }]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, justifyContent: "flex-end", gap: 12, padding: PADDING, pointerEvents: "none" },
});

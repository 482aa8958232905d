import { useEffect, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from "react-native-reanimated";
import { translatorFor } from "@/core/i18n";
import { useReducedMotion } from "@/core/shared/accessibilitySettings";
import { useAppStore } from "@/session/store";
import { useSurveyBanner } from "@/session/surveyBanner";
import { useTheme } from "@/slots/theme";
import { Text } from "@/slots/theme/Text";
import { IconButton } from "@/ui/kit/IconButton";

/** The survey is held in Chinese, whatever language the app uses. */
const t = translatorFor("zh-CN");

/** Leads to a survey that the user hasn't answered yet. */
export function SurveyBanner() {
  const userId = useAppStore((state) => state.userId);
  const banner = useSurveyBanner((state) => state.banner);
  if (!banner || banner.userId !== userId) return null;
  return (
    <View className="mt-2 flex-row items-center rounded-2xl bg-ostrel-accent-soft pl-3">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={banner.label}
        onPress={banner.open}
        className="min-h-11 flex-1 justify-center active:opacity-65"
      >
        <Ticker label={banner.label} />
      </Pressable>
      <IconButton icon="x" label={t("productSurvey.closeBanner")} size={16} tone="accent" onPress={banner.close} />
    </View>
  );
}

const GAP = 40;
const MS_PER_POINT = 40;

function Ticker({ label }: { label: string }) {
  const { colors } = useTheme();
  const isStill = useReducedMotion();
  const [widths, setWidths] = useState({ place: 0, label: 0 });
  const offset = useSharedValue(0);
  const distance = Math.max(widths.place, widths.label) + GAP;
  const isMeasured = widths.place > 0 && widths.label > 0;
  useEffect(() => {
    offset.value = 0;
    if (isStill || !isMeasured) return;
    const timing = { duration: distance * MS_PER_POINT, easing: Easing.linear };
    offset.value = withRepeat(withTiming(-distance, timing), -1);
    return () => cancelAnimation(offset);
  }, [isStill, isMeasured, distance, offset]);
  const moving = useAnimatedStyle(() => ({ transform: [{ translateX: offset.value }] }));
  const text = (
    <Text numberOfLines={1} className="font-geist text-[12px]/[18px]" style={{ color: colors.accent }}>
      {label}
    </Text>
  );
  if (isStill) return text;
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      className="h-[18px] overflow-hidden"
      onLayout={({ nativeEvent }) => {
        const place = nativeEvent.layout.width;
        setWidths((known) => ({ ...known, place }));
      }}
    >
      <Animated.View style={[styles.strip, moving]}>
        <View
          style={styles.copy}
          onLayout={({ nativeEvent }) => {
            const width = nativeEvent.layout.width;
            setWidths((known) => ({ ...known, label: width }));
          }}
        >
          {text}
        </View>
        <View style={[styles.copy, { left: distance }]}>{text}</View>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { width: 1600, height: 18 },
  copy: { position: "absolute", left: 0 },
});

import { useEffect, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, { cancelAnimation, useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { FEEDBACK_FADE_MS, type FeedbackEntry } from "@/core/feedback/feedback";
import { withAlpha } from "@/slots/theme";
import { Text } from "@/slots/theme/Text";

export type FeedbackAppearance = {
  background: string;
  foreground: string;
  border: string;
  shadow: string;
  announcement: "polite" | "assertive";
};

type FeedbackBubbleProps = {
  entry: FeedbackEntry;
  dismiss: () => void;
  closeLabel: string;
  appearance: FeedbackAppearance;
  icon: ReactNode;
  actions?: ReactNode;
};

export function FeedbackBubble({ entry, dismiss, closeLabel, appearance, icon, actions }: FeedbackBubbleProps) {
  const opacity = useSharedValue(0);
  const { id, phase, options } = entry;
  useEffect(() => {
    opacity.value = withTiming(phase === "visible" ? 1 : 0, { duration: FEEDBACK_FADE_MS });
    return () => cancelAnimation(opacity);
  }, [opacity, id, phase]);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.value }));

  return (
    <Animated.View style={[styles.width, fade]}>
      <View
        testID={`${options.kind}-toast`}
        role="alert"
        aria-live={appearance.announcement}
        style={[
          styles.bubble,
          {
            backgroundColor: appearance.background,
            borderColor: appearance.border,
            boxShadow: `0 3px 8px ${withAlpha(appearance.shadow, 0.18)}`,
          },
        ]}
      >
        <View style={styles.row}>
          {icon}
          <Text selectable className="font-geist" style={[styles.text, { color: appearance.foreground }]}>
            {options.text}
          </Text>
          {options.lifetime.closeButton && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={closeLabel}
              onPress={dismiss}
              hitSlop={4}
              style={styles.close}
            >
              <Text className="font-geist" style={[styles.closeGlyph, { color: appearance.foreground }]}>
                ×
              </Text>
            </Pressable>
          )}
        </View>
        {actions}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  width: { width: "100%", maxWidth: 360 },
  bubble: { minHeight: 44, justifyContent: "center", borderRadius: 24, borderWidth: 1, paddingHorizontal: 16 },
  row: { flexDirection: "row", alignItems: "center", gap: 8 },
  text: { flex: 1, fontSize: 14, lineHeight: 21, paddingVertical: 10 },
  close: { minWidth: 44, minHeight: 44, marginRight: -12, alignItems: "center", justifyContent: "center" },
  closeGlyph: { fontSize: 24, lineHeight: 28 },
});

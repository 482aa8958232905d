import { Pressable, StyleSheet } from "react-native";
import { DOUBLE_TAP_MS, useHasLasted } from "@/core/shared/useHasLasted";
import { useBackButton } from "@/ui/page/useBackButton";

/**
 * Closes an open menu when the user taps beside it or presses the system's back button. Render it invisibly after the
 * content that it covers, and before the menu.
 */
export function MenuBackdrop({ label, onPress }: { label: string; onPress: () => void }) {
  const hasLasted = useHasLasted(DOUBLE_TAP_MS);
  useBackButton(onPress);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => void (hasLasted && onPress())}
      style={[StyleSheet.absoluteFill, styles.backdrop]}
    />
  );
}

const styles = StyleSheet.create({ backdrop: { zIndex: 30 } });

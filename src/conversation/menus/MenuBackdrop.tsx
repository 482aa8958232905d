import { Pressable, StyleSheet } from "react-native";
import { useBackButton } from "@/ui/page/useBackButton";
import { useGuardedChange } from "@/ui/touch/TouchGuard";

/**
 * Closes an open menu when the user taps beside it or presses the system's back button. Render it invisibly after the
 * content that it covers, and before the menu.
 */
export function MenuBackdrop({ label, onPress }: { label: string; onPress: () => void }) {
  useGuardedChange();
  useBackButton(onPress);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={[StyleSheet.absoluteFill, styles.backdrop]}
    />
  );
}

const styles = StyleSheet.create({ backdrop: { zIndex: 30 } });

import { Pressable, StyleSheet } from "react-native";
import { DOUBLE_TAP_MS, useHasLasted } from "@/core/shared/useHasLasted";
import { useBackButton } from "@/ui/page/useBackButton";

/**
 * Closes an open menu from anywhere beside it, and with the system's back button. It lies unseen over what comes before
 * it; the menu comes after.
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

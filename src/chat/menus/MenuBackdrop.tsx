import { Pressable, StyleSheet } from "react-native";

/** Closes an open menu from anywhere beside it. It lies unseen over what comes before it; the menu comes after. */
export const MenuBackdrop = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={[StyleSheet.absoluteFill, styles.backdrop]}
  />
);

const styles = StyleSheet.create({ backdrop: { zIndex: 30 } });

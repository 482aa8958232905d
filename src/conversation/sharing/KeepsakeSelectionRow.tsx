import { useMemo, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { MessageImageLongPressContext } from "@/conversation/messages/selection";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import type { KeepsakeSelection } from "./useKeepsakeSelection";

type KeepsakeSelectionRowProps = {
  selection: KeepsakeSelection;
  id: string;
  /** The message's text, for screen readers. */
  text: string;
  eligible: boolean;
  /** Applies to the space around the row, which isn't highlighted when the message is chosen. */
  className?: string;
  children: ReactNode;
};

/** The row of a message. While the user chooses messages, a tap anywhere on the row selects it. */
export function KeepsakeSelectionRow({
  selection,
  id,
  text,
  eligible,
  className,
  children,
}: KeepsakeSelectionRowProps) {
  const { active, selected, begin, toggle } = selection;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const checked = selected.has(id);
  const onImageLongPress = useMemo(() => (eligible ? () => begin(id) : undefined), [eligible, begin, id]);
  return (
    <MessageImageLongPressContext value={onImageLongPress}>
      <View className={className} style={styles.row}>
        {checked && <View style={[styles.mark, { backgroundColor: colors.messageMenu.bubbleOverlay }]} />}
        {active && (
          <View style={styles.column}>
            {eligible && (
              <View
                style={[
                  styles.circle,
                  checked ? { backgroundColor: colors.accentSolid } : { borderWidth: 1.5, borderColor: colors.muted },
                ]}
              >
                {checked && <PresentationIcon name="check" size={15} color={colors.onAccent} />}
              </View>
            )}
          </View>
        )}
        <View
          style={styles.message}
          pointerEvents={active ? "none" : "auto"}
          aria-hidden={active}
          importantForAccessibility={active ? "no-hide-descendants" : "auto"}
        >
          {children}
        </View>
        {active && eligible && (
          <Pressable
            accessibilityRole="checkbox"
            aria-checked={checked}
            accessibilityLabel={[t("growth.selectMessage"), text].filter(Boolean).join(", ")}
            onPress={() => toggle(id)}
            style={StyleSheet.absoluteFill}
          />
        )}
      </View>
    </MessageImageLongPressContext>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row" },
  // A bit larger than the row, so that bubbles don't touch its edge. Not much larger, because the phone's rows are only
  // 3 apart and the highlights must not overlap.
  mark: { position: "absolute", top: -1, bottom: -2, left: -3, right: -6, borderRadius: 14 },
  column: { width: 32, alignItems: "center", justifyContent: "center" },
  circle: { width: 22, height: 22, borderRadius: 11, alignItems: "center", justifyContent: "center" },
  message: { flex: 1, minWidth: 0 },
});

/*
 * Offers the background colour as a row of swatches and a text field that share one value. Both
 * report through `onChange`, and the caller owns the colour. The field passes on each keystroke,
 * so the value can be unfinished. `isColor` tells whether it can be used, here for the text's own
 * colour and in the editor for the stage and the Done button.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { avatarBackgroundColors, useTheme } from "@/slots/theme";
import { TextInput } from "../kit";

const { white, black } = avatarBackgroundColors;
/**
 * Written in capitals, because the current colour is put in capitals before it is compared.
 */
const suggestions = [white, "#F4EFEC", "#FCEDE7", "#E5ECE2", "#E4EBF2", black];

/**
 * Takes "#" and exactly six hex digits in either case; "#FFF" and "white" both fail.
 */
export const isColor = (text: string) => /^#[\da-f]{6}$/i.test(text);

type ColorChoiceProps = { color: string; disabled: boolean; onChange: (color: string) => void };

/** A few quiet colours, and a field for any other. */
export function ColorChoice({ color, disabled, onChange }: ColorChoiceProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  return (
    <View style={styles.row}>
      {suggestions.map((suggestion) => {
        // A typed "#f4efec" marks the second swatch too.
        const selected = suggestion === color.toUpperCase();
        return (
          <Pressable
            key={suggestion}
            accessibilityRole="radio"
            accessibilityLabel={suggestion}
            accessibilityState={{ checked: selected }}
            disabled={disabled}
            hitSlop={5}
            onPress={() => onChange(suggestion)}
            style={[
              styles.swatch,
              { backgroundColor: suggestion, borderColor: selected ? colors.accent : colors.border },
              selected && styles.selected,
            ]}
          />
        );
      })}
      <TextInput
        accessibilityLabel={t("avatar.backgroundColor")}
        value={color}
        editable={!disabled}
        maxLength={7}
        autoCapitalize="characters"
        autoCorrect={false}
        onChangeText={onChange}
        style={[styles.entry, { color: isColor(color) ? colors.ink : colors.danger, borderColor: colors.border }]}
      />
    </View>
  );
}

/**
 * A swatch of 34 with a `hitSlop` of 5 on each side can be touched over 44.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", gap: 8 },
  swatch: { width: 34, height: 34, borderRadius: 17, borderWidth: 1 },
  selected: { borderWidth: 3 },
  entry: {
    width: 92,
    height: 40,
    // Android's own would leave too little height for the text.
    padding: 0,
    borderWidth: 1,
    borderRadius: 10,
    textAlign: "center",
    fontFamily: "Geist_500Medium",
    fontSize: 13,
  },
});

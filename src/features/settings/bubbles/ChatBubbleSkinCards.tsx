/*
 * Draws a radio card for each known bubble skin and reports the id of the one pressed. No
 * selection is held here: the highlight and the check mark follow `selected`, so a press shows
 * once the parent passes the new id.
 */
import { Pressable, useWindowDimensions, View } from "react-native";
import { chatBubbleSkins, chatBubbleSkinStyle } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

/**
 * If `selected` matches no known skin, no card is marked.
 */
type ChatBubbleSkinCardsProps = { selected: string; disabled: boolean; onSelect: (id: string) => void };

/** The bubble skins, each with a bubble in its look. */
export function ChatBubbleSkinCards({ selected, disabled, onSelect }: ChatBubbleSkinCardsProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { width, fontScale } = useWindowDimensions();
  // Both conditions must hold. A width of 340 with a font scale of 1.3 gives one column, but 340
  // with 1.0 or 360 with 1.3 gives two. The basis for two columns is 47%, because two halves plus
  // the gap would not fit in a row. The cards then grow to fill what is left.
  const oneColumn = width < 360 && fontScale > 1.2;
  return (
    <View role="radiogroup" className="flex-row flex-wrap gap-2.5">
      {chatBubbleSkins.map(({ id, name }) => {
        const checked = id === selected;
        // `name` only selects the translation. Comparing and reporting use the id.
        const label = t(`settings.chatBubbleSkinOptions.${name}`);
        return (
          <Pressable
            key={id || "default"}
            accessibilityRole="radio"
            accessibilityLabel={label}
            aria-checked={checked}
            disabled={disabled}
            onPress={() => onSelect(id)}
            className={`min-h-[118px] grow justify-between rounded-2xl border p-3 active:opacity-75 ${checked ? "border-ostrel-accent-solid bg-ostrel-accent-soft" : "border-ostrel-border bg-ostrel-surface"}`}
            style={{ flexBasis: oneColumn ? "100%" : "47%" }}
          >
            <View pointerEvents="none" className="flex-1 justify-center">
              <View className="self-end px-3.5 py-2.5" style={chatBubbleSkinStyle(id, colors)}>
                <ProductText>{t("settings.chatBubbleSkinSample")}</ProductText>
              </View>
            </View>
            <View pointerEvents="none" className="min-h-5 flex-row items-center justify-between gap-2">
              <ProductText role="caption" tone={checked ? "accent" : "secondary"} className="shrink">
                {label}
              </ProductText>
              {checked && <PresentationIcon name="check-circle" size={16} color={colors.accentSolid} />}
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

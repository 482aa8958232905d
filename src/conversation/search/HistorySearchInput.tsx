import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon, usePresentationAppearance } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductSurface, TextInput } from "@/ui/kit";

type HistorySearchInputProps = { value: string; onChangeText: (text: string) => void; onSubmit?: () => void };

/** The search field of chat and phone histories. */
export function HistorySearchInput({ value, onChangeText, onSubmit }: HistorySearchInputProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { text } = usePresentationAppearance();
  return (
    <ProductSurface className="h-[50px] flex-row items-center gap-2.5 pl-4 pr-1">
      <PresentationIcon name="search" size={18} color={value.trim() ? colors.accent : colors.muted} />
      <View className="flex-1">
        <TextInput
          value={value}
          onChangeText={onChangeText}
          onSubmitEditing={onSubmit}
          autoFocus
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="search"
          placeholder={t("chat.search.placeholder")}
          accessibilityLabel={t("chat.search.placeholder")}
          placeholderTextColor={colors.muted}
          selectionColor={colors.selection}
          cursorColor={colors.accent}
          style={[text.body, { height: 50, padding: 0, color: colors.ink }]}
        />
      </View>
      {value !== "" && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("chat.search.clear")}
          onPress={() => onChangeText("")}
          className="size-11 items-center justify-center active:opacity-60"
        >
          <View className="size-5 items-center justify-center rounded-full bg-ostrel-soft">
            <PresentationIcon name="x" size={13} color={colors.secondary} />
          </View>
        </Pressable>
      )}
    </ProductSurface>
  );
}

import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { ChoiceMark, ProductListGroup, ProductText } from "@/ui/kit";

type Choice = {
  key: string;
  label: string;
  caption?: string;
  leading?: ReactNode;
  chosen: boolean;
  onPress: () => void;
};

type ChoicesProps = { title?: string; hint?: string; choices: Choice[]; disabled?: boolean };

/** One of several, each on a line of its own. */
export function Choices({ title, hint, choices, disabled }: ChoicesProps) {
  return (
    <View className="gap-2" role="radiogroup" aria-label={title}>
      {title && <ProductText role="label">{title}</ProductText>}
      {hint && (
        <ProductText role="caption" tone="secondary">
          {hint}
        </ProductText>
      )}
      <ProductListGroup
        className="px-4"
        items={choices.map(({ key, label, caption, leading, chosen, onPress }) => ({
          key,
          content: (
            <Pressable
              accessibilityRole="radio"
              accessibilityLabel={label}
              aria-checked={chosen}
              disabled={disabled}
              onPress={onPress}
              className="min-h-14 flex-row items-center gap-3 py-2 active:opacity-65"
            >
              {leading}
              <View className="flex-1">
                <ProductText numberOfLines={1}>{label}</ProductText>
                {caption ? (
                  <ProductText role="caption" tone="secondary" numberOfLines={2}>
                    {caption}
                  </ProductText>
                ) : null}
              </View>
              <ChoiceMark chosen={chosen} />
            </Pressable>
          ),
        }))}
      />
    </View>
  );
}

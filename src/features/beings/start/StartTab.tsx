import { Pressable, View } from "react-native";
import { ProductText } from "@/ui/kit";

type StartTabProps = { label: string; active: boolean; disabled: boolean; onPress: () => void };

export function StartTab({ label, active, disabled, onPress }: StartTabProps) {
  return (
    <Pressable
      accessibilityRole="tab"
      accessibilityLabel={label}
      aria-selected={active}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      className="min-h-12 flex-1 items-center justify-center active:opacity-65"
    >
      <ProductText role="label" tone={active ? "accent" : "muted"}>
        {label}
      </ProductText>
      {active && <View className="absolute inset-x-6 bottom-0 h-0.5 rounded-full bg-ostrel-accent-solid" />}
    </Pressable>
  );
}

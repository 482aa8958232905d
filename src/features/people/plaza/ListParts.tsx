import { ActivityIndicator, Pressable, View } from "react-native";
import { PrimaryButton, ProductText } from "@/presentation/kit";
import { useTheme } from "@/presentation/theme";

type ListFooterProps = { isLoading: boolean; label: string; onPress: () => void };

/** What stands at the end of a list: the wait for more, or one line that brings it. */
export function ListFooter({ isLoading, label, onPress }: ListFooterProps) {
  const { colors } = useTheme();
  if (isLoading) return <ActivityIndicator color={colors.accent} className="py-6" />;
  if (!label) return null;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      className="min-h-14 items-center justify-center px-6 active:opacity-65"
    >
      <ProductText role="caption" tone="muted" className="text-center">
        {label}
      </ProductText>
    </Pressable>
  );
}

type EmptyListProps = { text: string; action?: { label: string; onPress: () => void } };

export const EmptyList = ({ text, action }: EmptyListProps) => (
  <View className="items-center gap-5 px-10 py-20">
    <ProductText tone="secondary" className="text-center">
      {text}
    </ProductText>
    {action && <PrimaryButton {...action} />}
  </View>
);

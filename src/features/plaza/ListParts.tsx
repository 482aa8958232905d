import { useState } from "react";
import { ActivityIndicator, Pressable, RefreshControl, View } from "react-native";
import { useTheme } from "@/slots/theme";
import { IconBadge, PrimaryButton, ProductText } from "@/ui/kit";

/** Loads a list anew when it is pulled down. The first load shows in the list's own place. */
export function useRefresh(reload: () => Promise<void>) {
  const { colors } = useTheme();
  const [refreshing, setRefreshing] = useState(false);
  const refresh = () => {
    setRefreshing(true);
    void reload().finally(() => setRefreshing(false));
  };
  const control = <RefreshControl refreshing={refreshing} onRefresh={refresh} colors={[colors.accent]} />;
  return { refreshing, refresh, control };
}

type ListFooterProps = { isLoading: boolean; label: string; onPress: () => void };

/** The end of a list: a loading indicator, or a line that loads more. */
export function ListFooter({ isLoading, label, onPress }: ListFooterProps) {
  const { colors } = useTheme();
  if (isLoading) return <ActivityIndicator color={colors.accent} className="py-8" />;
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

type EmptyListProps = { icon: string; text: string; action?: { label: string; onPress: () => void } };

export const EmptyList = ({ icon, text, action }: EmptyListProps) => (
  <View className="items-center px-10 py-14">
    <IconBadge name={icon} />
    <ProductText tone="secondary" className="mt-4 text-center">
      {text}
    </ProductText>
    {action && (
      <View className="mt-6 w-full max-w-[280px]">
        <PrimaryButton {...action} />
      </View>
    )}
  </View>
);

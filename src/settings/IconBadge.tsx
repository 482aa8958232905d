import { View } from "react-native";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

export function IconBadge({ name }: { name: string }) {
  const { colors } = useTheme();
  return (
    <View className="h-[76px] w-[76px] items-center justify-center rounded-full bg-ostrel-accent-soft">
      <PresentationIcon name={name} size={32} color={colors.accent} />
    </View>
  );
}

import { Pressable, View } from "react-native";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { IconBadge, ProductSurface, ProductText } from "@/ui/kit";

type ImportEntryCardProps = {
  icon: string;
  title: string;
  description: string;
  fileTypes: string;
  onPress: () => void;
};

export function ImportEntryCard({ icon, title, description, fileTypes, onPress }: ImportEntryCardProps) {
  const { colors } = useTheme();
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={title} onPress={onPress} className="active:opacity-65">
      <ProductSurface className="flex-row gap-4 rounded-2xl p-4">
        <IconBadge name={icon} size={48} />
        <View className="flex-1 gap-1.5">
          <View className="flex-row items-center justify-between">
            <ProductText role="label">{title}</ProductText>
            <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
          </View>
          <ProductText tone="secondary">{description}</ProductText>
          <View className="flex-row items-center gap-1.5">
            <PresentationIcon name="file-text" size={14} color={colors.muted} />
            <ProductText role="caption" tone="muted">
              {fileTypes}
            </ProductText>
          </View>
        </View>
      </ProductSurface>
    </Pressable>
  );
}

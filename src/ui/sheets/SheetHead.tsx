import type { ReactNode } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { IconButton } from "../kit/IconButton";
import { ProductText } from "../kit/ProductText";

type SheetHeadProps = {
  title: string;
  caption?: string;
  /** Stands before the title. */
  leading?: ReactNode;
  closeLabel?: string;
  onClose: () => void;
};

/** What a sheet is about, and the button that closes it. */
export function SheetHead({ title, caption, leading, closeLabel, onClose }: SheetHeadProps) {
  const { t } = useTranslation();
  return (
    <View className="flex-row items-start gap-3 pb-4 pl-5 pr-3">
      {leading}
      <View className="min-h-11 flex-1 justify-center gap-0.5">
        <ProductText role="title" accessibilityRole="header">
          {title}
        </ProductText>
        {caption && (
          <ProductText role="caption" tone="secondary">
            {caption}
          </ProductText>
        )}
      </View>
      <IconButton icon="x" label={closeLabel ?? t("common.close")} tone="secondary" onPress={onClose} />
    </View>
  );
}

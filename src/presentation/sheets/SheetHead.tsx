/*
 * Lays out the top row of a sheet: an optional leading element, the title with an optional caption
 * below it, and a close button. The text column takes the width that is left, which keeps the
 * button at the far edge.
 */
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductText } from "../kit/ProductText";
import { PresentationIcon } from "../seam/icons";
import { useTheme } from "../theme";

type SheetHeadProps = {
  title: string;
  caption?: string;
  /** Stands before the title. */
  leading?: ReactNode;
  /**
   * Names the close button for screen readers, since it shows only an icon; the common close text
   * is used when this is missing.
   */
  closeLabel?: string;
  /**
   * Runs on a press of the button; the head itself hides nothing.
   */
  onClose: () => void;
};

/** What a sheet is about, and the button that closes it. */
export function SheetHead({ title, caption, leading, closeLabel, onClose }: SheetHeadProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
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
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={closeLabel ?? t("common.close")}
        onPress={onClose}
        className="size-11 items-center justify-center rounded-full active:opacity-65"
      >
        <PresentationIcon name="x" size={20} color={colors.secondary} />
      </Pressable>
    </View>
  );
}

import { Pressable, View } from "react-native";
import { BeingChatBackground } from "@/conversation/background";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import type { ChatBackgroundDraft } from "@/session/account/imageEdits";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductSurface, ProductText } from "@/ui/kit";

type BackgroundEntryProps = {
  draft?: ChatBackgroundDraft;
  /** "" when there is none, or it is being replaced or removed. */
  reference: string;
  being?: BeingIdentity;
  disabled: boolean;
  onPress: () => void;
};

/** Shows what lies behind a being's chats, and leads to its editor. */
export function BackgroundEntry({ draft, reference, being, disabled, onPress }: BackgroundEntryProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const hasBackground = Boolean(draft || reference);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("background.open")}
      disabled={disabled}
      onPress={onPress}
      className="active:opacity-75"
    >
      <ProductSurface className="flex-row items-center gap-4 p-4">
        <View className="h-16 w-11 items-center justify-center overflow-hidden rounded-lg bg-ostrel-soft">
          {hasBackground ? (
            // The being's id isn't passed: otherwise a background unlocked by growth would hide the being's own picture
            // here.
            <BeingChatBackground
              previewUri={draft?.uri}
              imageWidth={draft?.width}
              imageHeight={draft?.height}
              backgroundRef={reference}
              focalX={draft?.focalX ?? being?.chatBackgroundFocalX ?? 0.5}
              focalY={draft?.focalY ?? being?.chatBackgroundFocalY ?? 0.5}
              zoom={draft?.zoom ?? being?.chatBackgroundZoom ?? 1}
              overlay={false}
            />
          ) : (
            <PresentationIcon name="image" size={18} color={colors.muted} />
          )}
        </View>
        <View className="flex-1 gap-0.5">
          <ProductText role="label">{t("background.entryTitle")}</ProductText>
          <ProductText role="caption" tone="secondary">
            {t(hasBackground ? "background.customized" : "background.defaultHint")}
          </ProductText>
        </View>
        <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
      </ProductSurface>
    </Pressable>
  );
}

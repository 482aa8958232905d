import { Pressable, View } from "react-native";
import { isAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { PresentationIcon } from "@/slots/seam";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { BeingAvatar, ProductSurface, ProductText } from "@/ui/kit";

type EditedAvatar = {
  /** The name as it is being edited. */
  name: string;
  /** A newly chosen image. */
  previewUri?: string;
  /** "" when there is none, or it is being removed. */
  avatarRef: string;
  disabled: boolean;
  onPress: () => void;
};

/** The avatar of a being that is being created. */
export function NewAvatar({ name, previewUri, avatarRef, disabled, onPress }: EditedAvatar) {
  const { t } = useTranslation();
  return (
    <View className="items-center gap-1 pt-2">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("being.changeAvatar")}
        disabled={disabled}
        onPress={onPress}
        className="mb-3 active:opacity-75"
      >
        {previewUri || avatarRef ? (
          <BeingAvatar size={72} shape="circle" name={name} previewUri={previewUri} avatarRef={avatarRef} />
        ) : (
          <View className="size-[72px] items-center justify-center rounded-full bg-ostrel-accent-soft">
            <OstrelLogo size={48} />
          </View>
        )}
        <Badge icon="camera" />
      </Pressable>
      <ProductText role="heading" accessibilityRole="header" className="text-center">
        {t("being.createHeadline")}
      </ProductText>
      <ProductText role="caption" tone="secondary" className="text-center">
        {t("being.createSubtitle")}
      </ProductText>
    </View>
  );
}

type AvatarCardProps = EditedAvatar & {
  being: BeingIdentity;
  /** Absent where there are no frames. */
  frameName?: string;
};

/** The being's avatar and name. Tapping the avatar opens its actions. */
export function AvatarCard({ being, name, previewUri, avatarRef, frameName, disabled, onPress }: AvatarCardProps) {
  const { t } = useTranslation();
  const shownName = name || t("being.unnamed");
  return (
    <ProductSurface className="items-center gap-2 px-5 pb-5 pt-7">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("benefits.avatarActions")}
        disabled={disabled}
        onPress={onPress}
        className="mb-2 active:opacity-75"
      >
        <BeingAvatar
          beingId={being.beingId}
          size={104}
          shape="circle"
          name={shownName}
          symbol={being.avatarSymbol}
          previewUri={previewUri}
          avatarRef={avatarRef}
          fallback={isAssistant(being) ? "brand" : undefined}
        />
        <Badge icon="edit-2" />
      </Pressable>
      <ProductText role="heading" numberOfLines={2} className="text-center">
        {shownName}
      </ProductText>
      <View className="rounded-full bg-ostrel-accent-soft px-3 py-1">
        <ProductText role="caption" tone="accent">
          {t("being.currentBeing")}
        </ProductText>
      </View>
      {frameName !== undefined && (
        <ProductText role="caption" tone="muted" className="text-center">
          {t("benefits.currentFrame", { name: frameName })}
        </ProductText>
      )}
    </ProductSurface>
  );
}

function Badge({ icon }: { icon: string }) {
  const { colors } = useTheme();
  return (
    <View className="absolute -bottom-0.5 -right-0.5 size-7 items-center justify-center rounded-full border-2 border-ostrel-surface-raised bg-ostrel-accent-solid">
      <PresentationIcon name={icon} size={13} color={colors.onAccent} />
    </View>
  );
}

import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductSurface, ProductText, UserAvatar } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";
import { useAppStore } from "@/session/store";

type ProfileAvatarCardProps = {
  /** A newly chosen image. */
  previewUri?: string;
  /** The name as it is being edited. */
  label: string;
  removed: boolean;
  onChangeAvatar: () => void;
};

/** Who the user is to others; a tap on the picture changes it. */
export function ProfileAvatarCard({ previewUri, label, removed, onChangeAvatar }: ProfileAvatarCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const me = useAppStore((state) => state.me);
  const fixed = me?.minorModeEnabled ?? false;
  return (
    <ProductSurface className="flex-row items-center gap-4 p-4">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("benefits.changeAvatar")}
        disabled={fixed}
        onPress={onChangeAvatar}
        className="active:opacity-75"
      >
        <UserAvatar size={78} previewUri={previewUri} label={label || undefined} hideImage={removed} />
        {!fixed && (
          <View className="absolute -bottom-0.5 -right-0.5 size-7 items-center justify-center rounded-full border-2 border-ostrel-surface-raised bg-ostrel-accent-solid">
            <PresentationIcon name="edit-2" size={12} color={colors.onAccent} />
          </View>
        )}
      </Pressable>
      <View className="flex-1 gap-0.5">
        <ProductText role="heading" numberOfLines={1} style={{ fontSize: 18, lineHeight: 26 }}>
          {label || me?.preferredName || me?.email || t("settings.defaultName")}
        </ProductText>
        <ProductText role="caption" tone="secondary" numberOfLines={1}>
          {(me?.phone && maskedPhone(me.phone)) || me?.email || t("settings.signedIn")}
        </ProductText>
      </View>
    </ProductSurface>
  );
}

/** Enough of a mainland number to know it by. */
const maskedPhone = (phone: string) => phone.replace(/^(?:\+86)?(\d{3})\d{4}(\d{4})$/, "$1****$2");

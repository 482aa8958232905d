/*
 * Draws a card with the account's avatar, name, identifier and current frame, and opens a sheet of
 * avatar actions when the avatar is pressed. The picture and the name being edited come from the
 * parent as props, while the account and its frame come from the stores. The one piece of state
 * kept here is whether the sheet is open. Minor mode locks the avatar and withholds the choice of
 * a frame.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useGrowthStore } from "@/session/account/growth";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { accountIdentifier, accountName } from "@/ui/growth";
import { useFrameName } from "@/ui/growth/useFrameName";
import { ProductSurface, ProductText, UserAvatar } from "@/ui/kit";
import { AvatarActionsSheet } from "@/ui/sheets";

type ProfileAvatarCardProps = {
  /** A newly chosen image. */
  previewUri?: string;
  /** The name, including unsaved changes. */
  label: string;
  /**
   * Reaches the avatar as `hideImage`, so that a removal can be shown while `label` is still
   * passed along.
   */
  removed: boolean;
  /**
   * The card neither picks nor stores an image. It hands this callback to the sheet unchanged,
   * also in minor mode, where the sheet is told that it is disabled.
   */
  onChangeAvatar: () => void;
};

/** The user's avatar and name. Tapping the avatar offers to change the picture or its frame. */
export function ProfileAvatarCard({ previewUri, label, removed, onChangeAvatar }: ProfileAvatarCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const me = useAppStore((state) => state.me);
  // While there is no account this is false, so the avatar can be pressed. Once it is true, the
  // press, the pencil badge and the frame action go together.
  const fixed = me?.minorModeEnabled ?? false;
  // The growth state may still be missing, and the hook then receives undefined as the key.
  const frameName = useFrameName(useGrowthStore(({ state }) => state?.userAvatarFrameAssetKey));
  const [isOpen, setOpen] = useState(false);
  // The sheet gets this function only outside minor mode, and undefined otherwise.
  const chooseFrame = () =>
    router.navigate({ pathname: "/growth/appearance", params: { kind: "frame", target: "user" } });
  return (
    <ProductSurface className="flex-row items-center gap-4 p-4">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("benefits.avatarActions")}
        disabled={fixed}
        onPress={() => setOpen(true)}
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
        <View className="flex-row flex-wrap items-center gap-2">
          <ProductText role="heading" numberOfLines={1} className="shrink" style={{ fontSize: 18, lineHeight: 26 }}>
            {accountName(me, t, label)}
          </ProductText>
          {me?.betaPartner && <BetaPartnerBadge />}
        </View>
        <ProductText role="caption" tone="secondary" numberOfLines={1}>
          {accountIdentifier(me, t)}
        </ProductText>
        <ProductText role="caption" tone="secondary" numberOfLines={1}>
          {t("benefits.currentFrame", { name: frameName })}
        </ProductText>
      </View>
      <AvatarActionsSheet
        visible={isOpen}
        disabled={fixed}
        frameName={frameName}
        testIDPrefix="profile"
        onClose={() => setOpen(false)}
        onChangeAvatar={onChangeAvatar}
        onChooseFrame={fixed ? undefined : chooseFrame}
      />
    </ProductSurface>
  );
}

/**
 * Takes its three colours from the theme's `betaPartner` group, so they change with the theme.
 */
function BetaPartnerBadge() {
  const { t } = useTranslation();
  const { background, border, text } = useTheme().colors.betaPartner;
  return (
    <View className="rounded-full border px-2" style={{ backgroundColor: background, borderColor: border }}>
      <ProductText role="caption" style={{ color: text, fontSize: 10, lineHeight: 16 }}>
        {t("settings.betaPartnerBadge")}
      </ProductText>
    </View>
  );
}

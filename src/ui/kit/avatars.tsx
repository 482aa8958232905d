import Feather from "@expo/vector-icons/Feather";
import type { ReactNode } from "react";
import { Image, Pressable, StyleSheet, View, type ImageSourcePropType } from "react-native";
import { useStore } from "zustand";
import { firstCharacter, initials } from "@/core/shared/text";
import { beingAvatarCache, userAvatarCache } from "@/data/media/imageCaches";
import { useGrowthAppearance, useGrowthStore } from "@/session/account/growth";
import { sessionStore } from "@/session/state";
import type { AvatarPresentationData } from "@/slots/builtin/types";
import { usePresentationActive } from "@/slots/seam/environment";
import { Presentation } from "@/slots/seam/Presentation";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { Text } from "@/slots/theme/Text";
import { growthFrame } from "../growth/pictures";
import { useImageCache } from "../media/useImageCache";

type UserAvatarProps = {
  size?: number;
  /** Shown in place of the stored avatar. */
  previewUri?: string;
  hideImage?: boolean;
  /** Its first characters stand in for a missing image. */
  label?: string;
  /** Draws nothing until there is an image. */
  hideWhenEmpty?: boolean;
  /** Drawn by the user's skin, also outside presentation scopes. */
  uiEditable?: boolean;
  onPress?: () => void;
  accessibilityLabel?: string;
};

export function UserAvatar(props: UserAvatarProps) {
  const { size = 40, previewUri, hideImage, label, hideWhenEmpty, uiEditable, onPress, accessibilityLabel } = props;
  const { colors } = useTheme();
  const me = useStore(sessionStore, (state) => state.me);
  const skinned = usePresentationActive() || uiEditable;
  const frameSource = growthFrame(
    useGrowthStore(({ state }) => state?.userAvatarFrameAssetKey),
    true,
  );
  const cached = useImageCache(userAvatarCache, previewUri || hideImage ? "" : (me?.avatarRef ?? ""));
  const uri = hideImage ? "" : previewUri || cached.uri;
  if (hideWhenEmpty && !uri) return null;

  const name = label ?? (me?.preferredName || me?.email || "我");
  const look: AvatarPresentationData = {
    source: uri ? { uri } : null,
    frameSource,
    label: initials(name),
    size,
    radius: size / 2,
    fill: colors.accentSoft,
    foreground: colors.accent,
  };
  const avatar = skinned ? (
    <Presentation name="Avatar" data={look} />
  ) : (
    <AvatarTile {...look}>
      <AvatarLetters color={look.foreground} size={Math.max(10, Math.round(size * 0.3))} text={look.label} />
    </AvatarTile>
  );
  if (!onPress) return avatar;
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={accessibilityLabel} hitSlop={8} onPress={onPress}>
      {avatar}
    </Pressable>
  );
}

type AvatarShape = "circle" | "rounded";

type BeingAvatarProps = {
  beingId?: string;
  size?: number;
  shape?: AvatarShape;
  avatarRef?: string;
  previewUri?: string;
  /** What stands in for a missing image; a letter when absent. */
  fallback?: "brand" | "icon";
  symbol?: string;
  name?: string;
  cornerRadius?: number;
  uiEditable?: boolean;
};

/** The size in most lists, where the plain mark would look too thin. */
const LIST_SIZE = 44;

export function BeingAvatar(props: BeingAvatarProps) {
  const { beingId = "", size = LIST_SIZE, shape = "rounded", previewUri, fallback } = props;
  const { colors } = useTheme();
  const skinned = usePresentationActive() || props.uiEditable;
  const frameSource = growthFrame(useGrowthAppearance(beingId)?.avatarFrameAssetKey, shape === "circle");
  const cached = useImageCache(beingAvatarCache, previewUri ? "" : (props.avatarRef ?? ""));
  const uri = previewUri || cached.uri;
  const isBrand = fallback === "brand";
  const look: AvatarPresentationData = {
    fill: isBrand ? colors.accentSoft : colors.successSoft,
    foreground: isBrand ? colors.accent : colors.success,
    source: uri ? { uri } : null,
    frameSource,
    label: firstCharacter(props.symbol || props.name || "B").toUpperCase(),
    size,
    radius: props.cornerRadius ?? (shape === "circle" ? size / 2 : size >= 56 ? 18 : 12),
  };

  if (skinned) return <Presentation name="Avatar" data={isBrand ? { ...look, fallback } : look} />;
  if (!uri && isBrand) return <OstrelLogo size={size} emphasized={size === LIST_SIZE} />;
  return (
    <AvatarTile {...look}>
      {fallback === "icon" ? (
        <Feather name="user" size={Math.round(size * 0.42)} color={look.foreground} />
      ) : (
        <AvatarLetters color={look.foreground} size={17} text={look.label} />
      )}
    </AvatarTile>
  );
}

type AvatarTileProps = Pick<AvatarPresentationData, "size" | "radius" | "fill"> & {
  source?: ImageSourcePropType | null;
  frameSource?: ImageSourcePropType | null;
  /** Drawn where there is no image. */
  children: ReactNode;
};

function AvatarTile({ size, radius, fill, source, frameSource, children }: AvatarTileProps) {
  const frame = { top: size * -0.08, left: size * -0.08, width: size * 1.16, height: size * 1.16 };
  return (
    <View style={{ width: size, height: size }}>
      <View style={[styles.tile, { borderRadius: radius, backgroundColor: fill }]}>
        {source ? <Image source={source} resizeMode="cover" style={styles.image} /> : children}
      </View>
      {frameSource && <Image source={frameSource} resizeMode="contain" style={[styles.frame, frame]} />}
    </View>
  );
}

/** Letters are a picture here: they keep their size whatever the system's font scale. */
const AvatarLetters = ({ text, size, color }: { text: string; size: number; color: string }) => (
  <Text allowFontScaling={false} numberOfLines={1} style={{ fontFamily: "Geist_600SemiBold", fontSize: size, color }}>
    {text}
  </Text>
);

const styles = StyleSheet.create({
  tile: { flex: 1, overflow: "hidden", alignItems: "center", justifyContent: "center" },
  image: { width: "100%", height: "100%" },
  frame: { position: "absolute", pointerEvents: "none" },
});

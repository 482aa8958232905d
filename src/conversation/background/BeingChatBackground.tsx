import { useEffect, useMemo, useState } from "react";
import { Image, Pressable, StyleSheet, View, type ImageSourcePropType } from "react-native";
import Animated, { useAnimatedRef, type AnimatedRef } from "react-native-reanimated";
import { useTranslation } from "@/core/i18n";
import { beingChatBackgroundCache } from "@/data/media/imageCaches";
import { useGrowthAppearance } from "@/session/account/growth";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { growthBackground, growthImageSize } from "@/ui/growth/pictures";
import { ProductText } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { resizeMethodFor } from "@/ui/media/pixels";
import { placeImage, type Size } from "@/ui/media/placement";
import { useImageCache } from "@/ui/media/useImageCache";
import { useImageSize } from "@/ui/media/useImageSize";
import { useChatBackground, type ChatBackgroundLayer } from "@/ui/surface";
import { useRestingSize } from "./useRestingSize";

type BeingChatBackgroundProps = {
  /** The being whose background is shown. A background that it has earned replaces its own. */
  beingId?: string;
  backgroundRef?: string;
  /** A local image to show instead, because it hasn't been uploaded yet. */
  previewUri?: string;
  previewSource?: ImageSourcePropType;
  /** Measured when absent. */
  imageWidth?: number;
  imageHeight?: number;
  focalX: number;
  focalY: number;
  zoom: number;
  /** False omits the translucent layer that keeps text readable. */
  overlay?: boolean;
  freezeOnKeyboard?: boolean;
  /** Distance of the retry button from the top. */
  retryInset?: number;
  onLoad?: () => void;
  onError?: () => void;
};

const EARNED_PLACEMENT = { focalX: 0.2, focalY: 0.9, zoom: 1 };

/**
 * Fills its parent with a background image. Tells the bubbles above where the image lies, so that they can draw a
 * blurred copy.
 */
export function BeingChatBackground(props: BeingChatBackgroundProps) {
  const { beingId, overlay = true, freezeOnKeyboard = false, retryInset = 8, onLoad, onError } = props;
  const { colors } = useTheme();
  const ref = useAnimatedRef<View>();
  const [attempt, setAttempt] = useState(0);
  const [loadedKey, setLoadedKey] = useState("");
  const { size: box, onLayout } = useRestingSize(freezeOnKeyboard);

  const appearance = useGrowthAppearance(beingId);
  const isPreview = Boolean(props.previewUri || props.previewSource);
  const earned = isPreview ? undefined : growthBackground(appearance?.backgroundAssetKey);
  const packaged = props.previewSource ?? earned;
  const reference = packaged || props.previewUri ? "" : (props.backgroundRef?.trim() ?? "");
  const cached = useImageCache(beingChatBackgroundCache, reference, attempt);
  const preview = useDisplayUri(props.previewUri ?? "");
  const uri = packaged ? "" : preview || cached.uri;

  const given = earned ? growthImageSize(earned) : { width: props.imageWidth ?? 0, height: props.imageHeight ?? 0 };
  const isGiven = given.width > 0 && given.height > 0;
  const measured = useImageSize(isGiven ? "" : uri, attempt);
  const image = isGiven ? given : measured.size;
  const failed = Boolean(cached.error) || measured.failed;

  const { focalX, focalY, zoom } = earned ? EARNED_PLACEMENT : props;
  const isShown = image && box.width > 0 && box.height > 0 && (packaged || uri);
  const place = isShown ? placeImage(image, box, { focalX, focalY, zoom }) : undefined;
  const imageKey = packaged ? JSON.stringify(packaged) : uri;
  const scrim = overlay ? colors.mediaScrim : undefined;

  const source = useMemo(() => packaged ?? { uri }, [packaged, uri]);
  usePublishedLayer(ref, source, imageKey, box, !failed && loadedKey === imageKey ? place : undefined, scrim);

  if (!reference && !isPreview && !earned) return null;
  return (
    <Animated.View
      ref={ref}
      collapsable={false}
      onLayout={onLayout}
      style={[StyleSheet.absoluteFill, styles.background, failed && styles.failed]}
    >
      {image && place && (
        <Image
          source={source}
          resizeMethod={resizeMethodFor(image, place)}
          resizeMode="cover"
          fadeDuration={0}
          onLoad={() => {
            setLoadedKey(imageKey);
            onLoad?.();
          }}
          onError={() => {
            setLoadedKey("");
            onError?.();
          }}
          style={[styles.image, place]}
        />
      )}
      {place && scrim && <View style={[StyleSheet.absoluteFill, { backgroundColor: scrim }]} />}
      {failed && reference !== "" && <RetryButton top={retryInset} onPress={() => setAttempt(attempt + 1)} />}
    </Animated.View>
  );
}

/** Publishes the image to the bubbles once it is drawn, because they can't blur it before. */
function usePublishedLayer(
  ref: AnimatedRef<View>,
  source: ImageSourcePropType,
  imageKey: string,
  { width, height }: Size,
  place: ReturnType<typeof placeImage> | undefined,
  overlayColor: string | undefined,
): void {
  const { setBackground } = useChatBackground();
  const isDrawn = place !== undefined;
  const { left = 0, top = 0, width: imageWidth = 0, height: imageHeight = 0 } = place ?? {};
  useEffect(() => {
    if (!isDrawn) return;
    const image = { source, imageKey, imageWidth, imageHeight, left, top };
    // Bubbles measure the view on the UI thread, for which only an animated ref works.
    const view = ref as unknown as ChatBackgroundLayer["ref"];
    const layer: ChatBackgroundLayer = { ...image, ref: view, width, height, overlayColor };
    setBackground(layer);
    return () => setBackground((current) => (current === layer ? null : current));
  }, [isDrawn, ref, source, imageKey, width, height, imageWidth, imageHeight, left, top, overlayColor, setBackground]);
}

function RetryButton({ top, onPress }: { top: number; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("background.retry")}
      hitSlop={8}
      onPress={onPress}
      className="absolute flex-row items-center gap-1.5 self-center rounded-full bg-ostrel-surface-raised px-3.5 py-1.5 active:opacity-70"
      style={{ top }}
    >
      <PresentationIcon name="refresh-cw" size={13} color={colors.accent} />
      <ProductText role="caption" tone="secondary">
        {t("background.loadFailedRetry")}
      </ProductText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  background: { overflow: "hidden", pointerEvents: "box-none" },
  // The button must be reachable above whatever covers the background.
  failed: { zIndex: 20 },
  image: { position: "absolute" },
});

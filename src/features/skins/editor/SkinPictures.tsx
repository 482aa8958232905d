import { Image } from "expo-image";
import { useEffect, useRef, useState } from "react";
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { acquireSkinMedia, type SkinMediaLease } from "@/data/media/skinMedia";
import { files } from "@/platform/files";
import { useAccessToken } from "@/session/state";
import { useAppStore } from "@/session/store";
import type { SkinPicture, SkinPreviewPicture } from "@/skins/designer/conversation.types";
import { useScreenFocused } from "@/slots/seam";
import { useTheme, withAlpha } from "@/slots/theme";
import { ProductText } from "@/ui/kit";
import { FullscreenImageViewer } from "@/ui/media/FullscreenImageViewer";
import { useOnReconnect } from "@/ui/media/useOnReconnect";

type Found = { key: string; uri?: string; thumbnailURI?: string; hasFailed?: boolean };

/** Downloads a picture while its screen is in front. */
function useSkinMedia({ media, uri, data, mimeType, thumbnailURI }: SkinPicture) {
  const isFocused = useScreenFocused();
  const accountId = useAppStore((state) => state.userId) ?? "";
  const accessToken = useAccessToken();
  const [attempt, setAttempt] = useState(0);
  const [found, setFound] = useState<Found>();
  const lease = useRef<SkinMediaLease>(undefined);
  const mediaText = media ? JSON.stringify(media) : "";
  const key = JSON.stringify([accountId, mediaText, attempt]);

  useEffect(() => {
    if (!mediaText || !isFocused || !accountId) return;
    setFound((known) => (known?.hasFailed ? undefined : known));
    const own = acquireSkinMedia({ accountId, accessToken, media: JSON.parse(mediaText) });
    lease.current = own;
    const isCurrent = () => lease.current === own;
    own.promise
      .then(async (file) => ({
        key,
        uri: await files.displayUri(file.uri),
        thumbnailURI: await files.displayUri(file.thumbnailURI),
      }))
      .then(
        (shown) => isCurrent() && setFound(shown),
        () => isCurrent() && setFound({ key, hasFailed: true }),
      );
    return () => {
      lease.current = undefined;
      own.release();
    };
  }, [mediaText, isFocused, accountId, accessToken, key]);

  const retry = () => setAttempt((count) => count + 1);
  useOnReconnect(found?.hasFailed === true, retry);
  if (!media) {
    const original = uri ?? (data ? `data:${mimeType};base64,${data}` : "");
    return { original, thumbnail: thumbnailURI ?? original, hasFailed: false, retry, reportError: () => undefined };
  }
  const shown = isFocused && found?.key === key ? found : undefined;
  return {
    original: shown?.uri ?? "",
    thumbnail: shown?.thumbnailURI ?? "",
    hasFailed: shown?.hasFailed === true,
    retry,
    async reportError() {
      const own = lease.current;
      await own?.invalidate().catch(() => undefined);
      if (own && lease.current === own) setFound({ key, hasFailed: true });
    },
  };
}

type FrameProps = {
  picture: SkinPicture;
  name: string;
  width: number | "100%";
  height: number;
  /** Height of the uncropped picture. The part beyond the frame fades out. */
  fullHeight?: number;
  size: { width: number; height: number };
  onSize?: (size: { width: number; height: number }) => void;
};

function PictureFrame({ picture, name, width, height, fullHeight = height, size, onSize }: FrameProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isFocused = useScreenFocused();
  const { original, thumbnail, hasFailed, retry, reportError } = useSkinMedia(picture);
  const [isOpen, setOpen] = useState(false);
  if (isOpen && !isFocused) setOpen(false);
  const fade = `linear-gradient(to bottom, ${withAlpha(colors.surface, 0)}, ${colors.surface})`;
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("message.previewImage", { name })}
        onPress={() => (hasFailed ? retry() : setOpen(true))}
        style={[styles.frame, { width, height, backgroundColor: colors.soft }]}
      >
        {thumbnail ? (
          <Image
            source={thumbnail}
            contentFit="contain"
            style={{ width: "100%", height: fullHeight }}
            onLoad={({ source }) => onSize?.(source)}
            onError={() => void reportError()}
          />
        ) : (
          <View style={styles.waiting}>
            {hasFailed ? (
              <ProductText role="caption" tone="secondary">
                {t("skinStudio.historyImageFailed")}
              </ProductText>
            ) : (
              <ActivityIndicator color={colors.accent} />
            )}
          </View>
        )}
        {fullHeight > height && <View style={[styles.fade, { backgroundImage: fade }]} />}
      </Pressable>
      {isOpen && (
        <FullscreenImageViewer
          visible
          previewURI={thumbnail}
          originalURI={original}
          previewWidth={size.width}
          previewHeight={size.height}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}

const TALLEST = 260;

/** One of the designer's pictures of the skin. */
export function SkinMessagePreview({ preview, title }: { preview: SkinPreviewPicture; title: string }) {
  const { t } = useTranslation();
  const window = useWindowDimensions();
  const [loaded, setLoaded] = useState<{ width: number; height: number }>();
  const isUnknown = !preview.width && !preview.height;
  const natural = (isUnknown && loaded) || { width: preview.width || 280, height: preview.height || 180 };
  const width = Math.min(300, window.width - 64);
  const fullHeight = (width * natural.height) / natural.width;
  return (
    <View style={styles.picture}>
      <ProductText role="caption" tone="secondary">
        {title}
      </ProductText>
      <PictureFrame
        picture={preview}
        name={title}
        width={width}
        height={Math.min(TALLEST, fullHeight)}
        fullHeight={fullHeight}
        size={{ width, height: fullHeight }}
        onSize={({ width, height }) => isUnknown && !loaded && width > 0 && height > 0 && setLoaded({ width, height })}
      />
      {fullHeight > TALLEST && (
        <ProductText role="caption" tone="muted">
          {t("skinStudio.viewFullPreview")}
        </ProductText>
      )}
    </View>
  );
}

export function SkinMessageImage({ image }: { image: SkinPicture }) {
  const { t } = useTranslation();
  const size = { width: image.media?.width || 280, height: image.media?.height || 200 };
  return (
    <View style={{ width: 240, maxWidth: "100%" }}>
      <PictureFrame picture={image} name={t("skinStudio.preview")} width="100%" height={200} size={size} />
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { gap: 6, alignItems: "flex-start" },
  frame: { borderRadius: 12, overflow: "hidden" },
  waiting: { flex: 1, alignItems: "center", justifyContent: "center" },
  fade: { position: "absolute", left: 0, right: 0, bottom: 0, height: 44, pointerEvents: "none" },
});

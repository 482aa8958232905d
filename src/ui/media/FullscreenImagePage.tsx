import { Image } from "expo-image";
import { useEffect, useState } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { systemClock } from "@/platform/clock";
import { containScale, scaled, type Size } from "./placement";
import { useImageSource } from "./useImageSource";
import { zoomDetail } from "./viewerMotion";

/** One image of the viewer. Headers are those that its address needs, as "Authorization". */
export type FullscreenImageSource = {
  /** A quickly available image, or "". */
  previewURI: string;
  previewHeaders?: Record<string, string>;
  previewWidth: number;
  previewHeight: number;
  /** The full image, or "". */
  originalURI: string;
  originalHeaders?: Record<string, string>;
};

export const previewSize = ({ previewWidth, previewHeight }: FullscreenImageSource): Size => ({
  width: Math.max(1, previewWidth),
  height: Math.max(1, previewHeight),
});

type FullscreenImagePageProps = {
  name: string;
  image: FullscreenImageSource;
  window: Size;
  /** Shown while there is no preview. */
  spinner: boolean;
  /** Called with true when the image has been drawn, and with false when the page goes. */
  onReady: (name: string, ready: boolean) => void;
};

export function FullscreenImagePage({ name, image, window, spinner, onReady }: FullscreenImagePageProps) {
  const { previewURI, originalURI } = image;
  const previewSource = useImageSource(previewURI, image.previewHeaders);
  const originalSource = useImageSource(originalURI, image.originalHeaders);
  const [loaded, setLoaded] = useState(false);
  const [loadedOriginal, setLoadedOriginal] = useState("");
  const preview = previewSize(image);
  const detail = zoomDetail(preview, window);

  useEffect(() => {
    if (!loaded) return;
    // A loaded image is on screen two frames later; a backdrop that came earlier would flash black.
    let frame = systemClock.requestFrame(() => {
      frame = systemClock.requestFrame(() => onReady(name, true));
    });
    return () => {
      systemClock.cancelFrame(frame);
      onReady(name, false);
    };
  }, [loaded, name, onReady]);

  return (
    <View style={[styles.page, window]}>
      {previewURI ? (
        <Image
          source={previewSource}
          contentFit="contain"
          // A browser would take the swipe for the start of its own drag.
          draggable={false}
          style={scaled(preview, containScale(preview, window))}
          onLoad={() => setLoaded(true)}
        />
      ) : (
        spinner && !loadedOriginal && <ActivityIndicator color="#FFFFFF" />
      )}
      {/* Also when the preview has the same address: pictures are decoded at the size that they are laid out in. */}
      {originalURI !== "" && (
        <Image
          source={originalSource}
          contentFit="contain"
          draggable={false}
          style={[
            styles.original,
            scaled(window, detail),
            { opacity: loadedOriginal === originalURI ? 1 : 0, transform: [{ scale: 1 / detail }] },
          ]}
          onLoad={() => {
            setLoadedOriginal(originalURI);
            setLoaded(true);
          }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { alignItems: "center", justifyContent: "center" },
  original: { position: "absolute" },
});

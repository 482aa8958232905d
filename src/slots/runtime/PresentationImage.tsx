import { createContext, useContext, useLayoutEffect, useMemo, type ComponentProps } from "react";
import { Image } from "react-native";

export type ImageLoadStatus = "loading" | "loaded" | "error" | "removed";

/** Hears how each image of a skin loads, so that a picture of the page can wait for them. */
export const PresentationImageObserver = createContext<((image: object, status: ImageLoadStatus) => void) | undefined>(
  undefined,
);

/** The image that skins draw with. */
function ObservedImage(props: ComponentProps<typeof Image>) {
  const observe = useContext(PresentationImageObserver);
  const { source, src, srcSet, onLoad, onError, fadeDuration } = props;
  const identity = source || src || srcSet ? JSON.stringify([source, src, srcSet]) : undefined;
  const image = useMemo(() => (identity === undefined ? undefined : { identity }), [identity]);
  useLayoutEffect(() => {
    if (!image || !observe) return;
    observe(image, "loading");
    return () => observe(image, "removed");
  }, [image, observe]);
  const report = (status: ImageLoadStatus) => image && observe?.(image, status);
  return (
    <Image
      {...props}
      fadeDuration={observe ? 0 : fadeDuration}
      onLoad={(event) => {
        report("loaded");
        onLoad?.(event);
      }}
      onError={(event) => {
        report("error");
        onError?.(event);
      }}
    />
  );
}

const { getSize, getSizeWithHeaders, prefetch, queryCache, resolveAssetSource } = Image;
const statics = { getSize, getSizeWithHeaders, prefetch, queryCache, resolveAssetSource };

export const PresentationImage = Object.assign(ObservedImage, statics) as unknown as typeof Image;

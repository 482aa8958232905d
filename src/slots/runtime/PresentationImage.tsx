import { createContext, useContext, useLayoutEffect, useMemo, type ComponentProps } from "react";
import { Image } from "react-native";

export type ImageLoadStatus = "loading" | "loaded" | "error" | "removed";

/** Hears how each image of a skin loads, so that a picture of the page can wait for them. */
export const PresentationImageObserver = createContext<((image: object, status: ImageLoadStatus) => void) | undefined>(
  undefined,
);

type ImageProps = ComponentProps<typeof Image>;

/** What lies on the device: files, data, and what came with the app. */
const isLocal = (uri: string): boolean =>
  /^(file:|content:|data:|blob:|\/(?![/\\])|[\w.-]+(\/|$))/i.test(uri) ||
  (typeof location === "object" && uri.startsWith(`${location.origin}/`));

/** An address could tell others what the skin has seen. */
function isRemote({ source, src, srcSet }: ImageProps): boolean {
  const sources = [source].flat() as ({ uri?: unknown } | number | null | undefined)[];
  const uris = sources.map((one) => (typeof one === "object" ? one?.uri : undefined));
  const candidates = srcSet?.split(",").map((one) => one.trim().split(" ")[0]) ?? [];
  return [...uris, src, ...candidates].some((uri) => Boolean(uri) && !isLocal(String(uri)));
}

/** The image that skins draw with. */
function ObservedImage(given: ImageProps) {
  const observe = useContext(PresentationImageObserver);
  const isRefused = isRemote(given);
  const props = isRefused ? { ...given, source: undefined, src: undefined, srcSet: undefined } : given;
  const { source, src, srcSet, onLoad, onError, fadeDuration } = given;
  const identity = source || src || srcSet ? JSON.stringify([source, src, srcSet]) : undefined;
  const image = useMemo(() => (identity === undefined ? undefined : { identity }), [identity]);
  useLayoutEffect(() => {
    if (!image || !observe) return;
    observe(image, isRefused ? "error" : "loading");
    return () => observe(image, "removed");
  }, [image, isRefused, observe]);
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

// The other functions that come with it ask the network.
export const PresentationImage = Object.assign(ObservedImage, {
  resolveAssetSource: Image.resolveAssetSource,
}) as unknown as typeof Image;

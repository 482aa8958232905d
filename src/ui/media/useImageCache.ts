import { useCallback, useEffect, useSyncExternalStore } from "react";
import type { ImageCache, ImageCacheSnapshot } from "@/data/media/imageCaches";
import { useAccessToken } from "@/session/state";
import { useDisplayUri } from "./displayUri";
import { useOnReconnect } from "./useOnReconnect";

/** One image of a cache; the caller draws again when its file arrives or fails. Another `retryKey` asks once more. */
export function useImageCache(cache: ImageCache, reference: string, retryKey: unknown = 0): ImageCacheSnapshot {
  const key = reference.trim();
  const accessToken = useAccessToken();
  const subscribe = useCallback((changed: () => void) => cache.subscribe(key, changed), [cache, key]);
  const read = () => cache.getSnapshot(key);
  const snapshot = useSyncExternalStore(subscribe, read, read);
  const fetchImage = useCallback(() => {
    // The snapshot carries the failure.
    if (key) cache.materialize(accessToken, key).catch(() => {});
  }, [cache, key, accessToken]);
  useEffect(fetchImage, [fetchImage, retryKey]);
  useOnReconnect(Boolean(snapshot.error), fetchImage);
  const uri = useDisplayUri(snapshot.uri);
  return { ...snapshot, uri };
}

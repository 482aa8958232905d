/*
 * Shows a picture that the server hands out only with the session's token, and lets the user open
 * it or try again when loading failed. `useIllustrationSource` keeps the token and the number of
 * the attempt, and makes the address and headers from them. An error in the image marks the
 * attempt as failed and tells the parent. A press on the notice, or a different token, then starts
 * the next attempt.
 */
import { Image } from "expo-image";
import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { buildContentURL } from "@/core/rpc/serverAddress";
import { ProductText } from "@/ui/kit";
import { useImageSource } from "@/ui/media/useImageSource";

/** An image on the server, in the form that the full-screen viewer takes. */
export interface IllustrationSource {
  originalURI: string;
  previewURI: string;
  originalHeaders: Record<string, string>;
  previewHeaders: Record<string, string>;
  previewWidth: number;
  previewHeight: number;
}

/** The same picture, asked for with this token. */
export function authorised(source: IllustrationSource, accessToken: string): IllustrationSource {
  // Replaces both sets of headers, so nothing from an earlier token is left. The second header
  // tells an ngrok tunnel to leave out its warning page, which would arrive in place of the
  // picture.
  const headers = { Authorization: `Bearer ${accessToken}`, "ngrok-skip-browser-warning": "1" };
  return { ...source, originalHeaders: headers, previewHeaders: headers };
}

/** A renewed session is no reason to load the picture again, unless it couldn't be loaded with the old one. */
function useIllustrationSource(accessToken: string, id: string, previewWidth: number, previewHeight: number) {
  // `token` is the one this attempt began with, and may be older than `accessToken`.
  const [download, setDownload] = useState({ attempt: 0, token: accessToken, failed: false });
  const retry = () => setDownload({ attempt: download.attempt + 1, token: accessToken, failed: false });
  // Setting state while rendering makes React render again at once. It can't loop, since `retry`
  // clears `failed` and takes over the current token. If the token changes from A to B during
  // loading, nothing happens until A fails. Then attempt 1 starts with B.
  if (download.failed && download.token !== accessToken) retry();
  // The attempt is part of the address, so a retry asks for a different one than the address that
  // failed.
  const address = buildContentURL("roleplay-images", { id, attempt: String(download.attempt) });
  // The headers are still missing here despite the cast below. `authorised` adds them.
  const image = { originalURI: address, previewURI: address, previewWidth, previewHeight };
  return {
    source: authorised(image as IllustrationSource, download.token),
    hasFailed: download.failed,
    fail: () => setDownload({ ...download, failed: true }),
    retry,
  };
}

type RoleplayIllustrationProps = {
  accessToken: string;
  id: string;
  width: number;
  height: number;
  onOpen: (source: IllustrationSource) => void;
  /** It couldn't be loaded, perhaps because the session's token has expired. */
  onFail: () => void;
};

export function RoleplayIllustration({ accessToken, id, width, height, onOpen, onFail }: RoleplayIllustrationProps) {
  const { t } = useTranslation();
  const { source, hasFailed, fail, retry } = useIllustrationSource(accessToken, id, width, height);
  const shown = useImageSource(source.previewURI, source.previewHeaders);
  // A picture of 0 by 0 has the ratio NaN, and gets a square instead.
  return (
    <View
      className="w-full items-center justify-center overflow-hidden rounded-2xl bg-ostrel-soft"
      style={{ aspectRatio: width / height || 1 }}
    >
      {hasFailed ? (
        <Pressable
          accessibilityRole="button"
          onPress={retry}
          className="size-full items-center justify-center px-6 active:opacity-65"
        >
          <ProductText role="caption" tone="secondary" className="text-center">
            {t("roleplay.imageLoadFailed")}
          </ProductText>
        </Pressable>
      ) : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("roleplay.viewImage")}
          onPress={() => onOpen(source)}
          className="size-full active:opacity-90"
        >
          <Image
            source={shown}
            contentFit="contain"
            transition={220}
            onError={() => {
              // `fail` swaps the picture for the notice. `onFail` gives the parent the chance to
              // renew the session, and a new token then starts the retry.
              fail();
              onFail();
            }}
            style={{ width: "100%", height: "100%" }}
          />
        </Pressable>
      )}
    </View>
  );
}

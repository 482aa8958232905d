import { Image } from "expo-image";
import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { buildContentURL } from "@/core/rpc/serverAddress";
import { ProductText } from "@/ui/kit";

/** An image on the server, in the form that the full-screen viewer takes. */
export interface IllustrationSource {
  originalURI: string;
  previewURI: string;
  originalHeaders: Record<string, string>;
  previewHeaders: Record<string, string>;
  previewWidth: number;
  previewHeight: number;
}

function useIllustrationSource(accessToken: string, id: string, previewWidth: number, previewHeight: number) {
  // A renewed session is no reason to load the picture again.
  const [download, setDownload] = useState({ attempt: 0, token: accessToken });
  const address = buildContentURL("roleplay-images", { id, attempt: String(download.attempt) });
  const headers = { Authorization: `Bearer ${download.token}`, "ngrok-skip-browser-warning": "1" };
  const source: IllustrationSource = {
    originalURI: address,
    previewURI: address,
    originalHeaders: headers,
    previewHeaders: headers,
    previewWidth,
    previewHeight,
  };
  return { source, retry: () => setDownload({ attempt: download.attempt + 1, token: accessToken }) };
}

type RoleplayIllustrationProps = {
  accessToken: string;
  id: string;
  width: number;
  height: number;
  onOpen: (source: IllustrationSource) => void;
};

export function RoleplayIllustration({ accessToken, id, width, height, onOpen }: RoleplayIllustrationProps) {
  const { t } = useTranslation();
  const { source, retry } = useIllustrationSource(accessToken, id, width, height);
  const [hasFailed, setFailed] = useState(false);
  return (
    <View
      className="w-full items-center justify-center overflow-hidden rounded-2xl bg-ostrel-soft"
      style={{ aspectRatio: width / height || 1 }}
    >
      {hasFailed ? (
        <Pressable
          accessibilityRole="button"
          onPress={() => {
            setFailed(false);
            retry();
          }}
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
            source={{ uri: source.previewURI, headers: source.previewHeaders }}
            contentFit="contain"
            transition={220}
            onError={() => setFailed(true)}
            style={{ width: "100%", height: "100%" }}
          />
        </Pressable>
      )}
    </View>
  );
}

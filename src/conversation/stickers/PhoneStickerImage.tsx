import { useState } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
import { useMessageViewportVisible } from "@/conversation/messages/selection";
import { useTranslation } from "@/core/i18n";
import { beingStickerCache, phoneStickerCache } from "@/data/media/imageCaches";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useImageCache } from "@/ui/media/useImageCache";
import { useImageSize } from "@/ui/media/useImageSize";
import { StickerMedia } from "./StickerMedia";

const MESSAGE_BOX = 140;

type PhoneStickerImageProps = {
  stickerId: string;
  /** True if the sticker belongs to a being, false for the user's own. */
  being?: boolean;
  /** Replaces the cached picture of `stickerId`. */
  source?: { uri: string; error: unknown; retry: () => void };
  /** False once the sticker has been deleted, so that its picture can't be loaded any more. */
  available?: boolean;
} & ({ mode: "thumbnail"; size: number; visible: boolean } | { mode: "message"; active?: boolean });

/** One sticker, in a grid or as a message, with the way to fetch it again when that has failed. */
export function PhoneStickerImage(props: PhoneStickerImageProps) {
  const { stickerId, being = false, source, available = true } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const [attempt, setAttempt] = useState(0);
  const cached = useImageCache(being ? beingStickerCache : phoneStickerCache, source ? "" : stickerId, attempt);
  const { uri, error } = source ?? cached;
  const isMessage = props.mode === "message";
  const seen = useMessageViewportVisible();
  const { size: natural } = useImageSize(isMessage ? uri : "");

  const box = isMessage ? MESSAGE_BOX : props.size;
  const { width, height } = natural ?? { width: box, height: box };
  const scale = Math.min(1, box / Math.max(width, height));
  if (uri) {
    return (
      <StickerMedia
        uri={uri}
        visible={isMessage ? seen : props.visible}
        accessibilityLabel={t("phone.stickers.message")}
        style={{ width: width * scale, height: height * scale, opacity: isMessage && props.active ? 0.65 : 1 }}
      />
    );
  }

  const text = { fontSize: 12, lineHeight: 18, textAlign: "center" } as const;
  const placeholder = isMessage && error ? { borderRadius: 12, backgroundColor: colors.soft } : undefined;
  return (
    <View style={[{ width: box, height: box, alignItems: "center", justifyContent: "center" }, placeholder]}>
      {!error ? (
        <ActivityIndicator size="small" color={colors.muted} />
      ) : !available ? (
        <Text className="font-geist" style={[text, { color: colors.muted }]}>
          {t("phone.stickers.unavailable")}
        </Text>
      ) : (
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={() => (source ? source.retry() : setAttempt(attempt + 1))}
        >
          <Text className="font-geist" style={[text, { color: colors.accent }]}>
            {t("phone.stickers.retryImage")}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

import { Image } from "expo-image";
import { useState } from "react";
import { ActivityIndicator, Pressable, StyleSheet } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { SocialActor, SocialAttachment } from "@/core/rpc/gen/companion/v1/social_pb";
import { buildContentURL } from "@/core/rpc/serverAddress";
import { cutCharacters } from "@/core/shared/text";
import { Presentation } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "../kit";
import { FullscreenImageViewer } from "./FullscreenImageViewer";
import { socialName } from "./socialName";
import { usePublicImage } from "./usePublicImage";

type SocialAvatarProps = {
  actor?: Pick<SocialActor, "id" | "name" | "avatarRef"> & Partial<Pick<SocialActor, "deleted">>;
  size?: number;
  onPress?: () => void;
};

export function SocialAvatar({ actor, size = 40, onPress }: SocialAvatarProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  const { uri } = usePublicImage(
    actor?.avatarRef ? buildContentURL("social/avatars", { actor_id: actor.id, avatar_ref: actor.avatarRef }) : "",
    { isFace: true },
  );
  const name = socialName(actor, t);
  const avatar = (
    <Presentation
      name="Avatar"
      data={{
        source: uri ? { uri } : null,
        // A deleted user has no name but a few words in its place, and their beginning would look like that of a name.
        label: actor?.deleted ? "–" : cutCharacters(name, 2),
        size,
        radius: size / 2,
        fill: colors.soft,
        foreground: colors.secondary,
      }}
    />
  );
  if (!onPress) return avatar;
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={name} hitSlop={4} onPress={onPress}>
      {avatar}
    </Pressable>
  );
}

type SocialPublicImageProps = {
  attachment: Pick<SocialAttachment, "id" | "fileName">;
  /** For several images side by side: shows only the middle of the image until the user opens it. */
  square?: boolean;
};

/** The image of a post. A press opens it, or loads it again after a failure. */
export function SocialPublicImage({ attachment, square = false }: SocialPublicImageProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  const { uri, failed, retry } = usePublicImage(
    buildContentURL("social/attachments", { attachment_id: attachment.id }),
  );
  const [size, setSize] = useState({ width: 240, height: 180 });
  const [open, setOpen] = useState(false);
  const aspectRatio = square ? 1 : Math.min(Math.max(size.width / size.height, 0.6), 2);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("message.previewImage", { name: attachment.fileName })}
        onPress={() => (failed ? retry() : setOpen(uri !== ""))}
        style={[styles.tile, { aspectRatio, backgroundColor: colors.soft }]}
      >
        {uri ? (
          <Image
            source={{ uri }}
            contentFit={square ? "cover" : "contain"}
            onLoad={({ source }) => setSize({ width: source.width, height: source.height })}
            style={StyleSheet.absoluteFill}
          />
        ) : failed ? (
          <Text className="font-geist" style={[styles.retry, { color: colors.secondary }]}>
            {t("social.retryMedia")}
          </Text>
        ) : (
          <ActivityIndicator color={colors.accent} />
        )}
      </Pressable>
      <FullscreenImageViewer
        visible={open}
        onClose={() => setOpen(false)}
        previewURI={uri}
        originalURI={uri}
        previewWidth={size.width}
        previewHeight={size.height}
      />
    </>
  );
}

const styles = StyleSheet.create({
  tile: {
    width: "100%",
    borderRadius: 12,
    overflow: "hidden",
    alignItems: "center",
    justifyContent: "center",
  },
  retry: { padding: 12, textAlign: "center", fontSize: 13 },
});

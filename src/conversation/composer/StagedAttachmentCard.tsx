import { Image } from "expo-image";
import { Pressable, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { isImageType } from "@/ui/pickers/uploadLimits";

type StagedAttachmentCardProps = {
  attachment: Pick<ChatAttachmentDraft, "fileName" | "mimeType" | "uri" | "clientAttachmentId">;
  onRemove: () => void;
  disabled: boolean;
};

/** One attachment that waits for the next message. */
export function StagedAttachmentCard({ attachment, onRemove, disabled }: StagedAttachmentCardProps) {
  const { fileName, mimeType, uri } = attachment;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isImage = isImageType(mimeType);
  const kind = isImage ? t("chat.image") : fileExtension(fileName) || t("chat.file");
  return (
    <View style={[styles.card, { backgroundColor: colors.surfaceRaised, borderColor: colors.border }]}>
      {isImage && uri ? (
        <Thumbnail uri={uri} />
      ) : (
        <View style={[styles.preview, { backgroundColor: colors.accentSoft }]}>
          <PresentationIcon name={isImage ? "image" : "file-text"} size={20} color={colors.accent} />
        </View>
      )}
      <View style={styles.texts}>
        <Text numberOfLines={1} className="font-geist-medium" style={[styles.title, { color: colors.ink }]}>
          {fileName.replace(/\.[^.]*$/, "")}
        </Text>
        <Text numberOfLines={1} className="font-geist" style={[styles.kind, { color: colors.muted }]}>
          {kind}
        </Text>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("chat.removeAttachment", { name: fileName })}
        disabled={disabled}
        onPress={onRemove}
        hitSlop={8}
        style={[styles.remove, { backgroundColor: colors.hover, opacity: disabled ? 0.4 : 1 }]}
      >
        <PresentationIcon name="x" size={12} color={colors.secondary} />
      </Pressable>
    </View>
  );
}

function Thumbnail({ uri }: { uri: string }) {
  const { colors } = useTheme();
  const address = useDisplayUri(uri);
  return <Image source={address} contentFit="cover" style={[styles.preview, { backgroundColor: colors.soft }]} />;
}

/** The extension in capitals, such as "PDF". For a name without a dot, the whole name. */
const fileExtension = (fileName: string) => fileName.slice(fileName.lastIndexOf(".") + 1).toUpperCase();

const styles = StyleSheet.create({
  card: {
    width: 176,
    height: 58,
    flexDirection: "row",
    alignItems: "center",
    gap: 10,
    paddingLeft: 7,
    paddingRight: 28,
    borderRadius: 16,
    borderWidth: 1,
  },
  preview: { width: 42, height: 42, borderRadius: 10, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 13, lineHeight: 18 },
  kind: { fontSize: 11, lineHeight: 15 },
  remove: {
    position: "absolute",
    top: 5,
    right: 5,
    width: 20,
    height: 20,
    borderRadius: 10,
    alignItems: "center",
    justifyContent: "center",
  },
});

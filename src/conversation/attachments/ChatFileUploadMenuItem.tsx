import { Pressable, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { PresentationIcon, shadowStyle, usePresentationEnvironment } from "@/slots/seam";
import { Text } from "@/ui/kit";
import { useAttachmentPicker, type AttachmentSource } from "./useAttachmentPicker";

type ChatFileUploadMenuItemProps = {
  disabled: boolean;
  /** Images that wait in the composer already. */
  imageCount: number;
  onAttachmentsSelected: (drafts: ChatAttachmentDraft[]) => void;
  /** False where only pictures can be attached. */
  takesFiles?: boolean;
};

const rows: { source: AttachmentSource; icon: string; label: string }[] = [
  { source: "image", icon: "image", label: "chat.addImages" },
  { source: "camera", icon: "camera", label: "chat.takePhoto" },
  { source: "file", icon: "file-text", label: "chat.uploadFile" },
];

/** The entries of the attachment menu. */
export function ChatFileUploadMenuItem(props: ChatFileUploadMenuItemProps) {
  const { disabled, imageCount, onAttachmentsSelected, takesFiles = true } = props;
  const ui = usePresentationEnvironment();
  const { colors } = ui;
  const { t } = useTranslation();
  const { selecting, selectAttachment } = useAttachmentPicker(disabled, onAttachmentsSelected, imageCount);
  const inactive = disabled || selecting;
  return (
    <View
      style={[
        styles.card,
        { backgroundColor: colors.surfaceRaised, borderColor: colors.border, boxShadow: shadowStyle(ui, "float") },
      ]}
    >
      {rows
        .filter(({ source }) => takesFiles || source !== "file")
        .map(({ source, icon, label }) => (
          <Pressable
            key={source}
            accessibilityRole="button"
            disabled={inactive}
            onPress={() => selectAttachment(source)}
            style={({ pressed }) => [styles.row, pressed && { backgroundColor: colors.hover }]}
          >
            <PresentationIcon name={icon} size={19} color={inactive ? colors.muted : colors.secondary} />
            <Text numberOfLines={1} className="font-geist" style={[styles.label, { color: colors.ink }]}>
              {t(selecting && source === "file" ? "chat.reading" : label)}
            </Text>
          </Pressable>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { width: 204, maxWidth: "100%", borderRadius: 16, borderWidth: 1, padding: 5, overflow: "hidden" },
  row: { height: 44, flexDirection: "row", alignItems: "center", gap: 12, paddingHorizontal: 12, borderRadius: 11 },
  label: { flex: 1, fontSize: 14 },
});

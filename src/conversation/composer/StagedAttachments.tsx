import { ScrollView, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { isImage } from "../attachments/uploadLimits";
import { StagedAttachmentCard } from "./StagedAttachmentCard";

type StagedAttachmentsProps = {
  attachments: ChatAttachmentDraft[];
  maxImageCount: number;
  disabled: boolean;
  onRemove: (attachment: ChatAttachmentDraft) => void;
};

export function stagedAttachmentsHeight(attachments: ChatAttachmentDraft[]): number {
  if (!attachments.length) return 0;
  return attachments.some(isImage) ? 88 : 66;
}

/** The attachments of the next message, in a row above the composer. */
export function StagedAttachments({ attachments, maxImageCount, disabled, onRemove }: StagedAttachmentsProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const imageCount = attachments.filter(isImage).length;
  return (
    <View style={[styles.strip, { height: stagedAttachmentsHeight(attachments) }]}>
      {imageCount > 0 && (
        <Text
          aria-live="polite"
          className="font-geist"
          style={[styles.count, { color: imageCount > maxImageCount ? colors.danger : colors.muted }]}
        >
          {t("chat.selectedImageCount", { count: imageCount, max: maxImageCount })}
        </Text>
      )}
      <View>
        <ScrollView
          horizontal
          bounces={false}
          overScrollMode="never"
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="always"
          contentContainerStyle={styles.line}
        >
          {attachments.map((attachment) => (
            <StagedAttachmentCard
              key={attachment.clientAttachmentId}
              attachment={attachment}
              disabled={disabled}
              onRemove={() => onRemove(attachment)}
            />
          ))}
        </ScrollView>
        {attachments.length >= 3 && (
          <View style={styles.hints} pointerEvents="none">
            {["chevron-left", "chevron-right"].map((icon) => (
              <View
                key={icon}
                style={[styles.hint, { backgroundColor: colors.surfaceRaised, borderColor: colors.border }]}
              >
                <PresentationIcon name={icon} size={12} color={colors.secondary} />
              </View>
            ))}
          </View>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { justifyContent: "flex-end" },
  count: {
    height: 22,
    paddingHorizontal: 20,
    textAlign: "right",
    fontSize: 11,
    lineHeight: 16,
  },
  line: { gap: 8, paddingHorizontal: 16 },
  hints: {
    ...StyleSheet.absoluteFill,
    flexDirection: "row",
    // Below the cards' remove buttons.
    alignItems: "flex-end",
    justifyContent: "space-between",
    paddingHorizontal: 2,
    paddingBottom: 7,
  },
  hint: { width: 20, height: 20, borderRadius: 10, borderWidth: 1, alignItems: "center", justifyContent: "center" },
});

/*
 * Draws a small menu with two rows, one for choosing pictures and one for taking a photo. A press
 * passes the row's source to `useAttachmentPicker`, which is given the callback for the selected
 * drafts and the current number of images.
 */
import { Pressable, View } from "react-native";
import { useAttachmentPicker, type AttachmentSource } from "@/conversation/attachments/useAttachmentPicker";
import { useTranslation } from "@/core/i18n";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { ProductText } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type SkinImagePickerProps = {
  /**
   * The number of images already attached, handed on to the picker hook.
   */
  imageCount: number;
  onAttachmentsSelected: (drafts: ChatAttachmentDraft[]) => void;
  disabled: boolean;
};

/**
 * The order here is the order on screen. Labels are translation keys and are translated only when
 * drawn, so they follow the current language.
 */
const rows: { source: AttachmentSource; icon: string; label: string }[] = [
  { source: "image", icon: "image", label: "chat.addImages" },
  { source: "camera", icon: "camera", label: "chat.takePhoto" },
];

/** The designer takes pictures, no files. */
export function SkinImagePicker({ imageCount, onAttachmentsSelected, disabled }: SkinImagePickerProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { selecting, selectAttachment } = useAttachmentPicker(disabled, onAttachmentsSelected, imageCount);
  // Both rows are locked while a selection is under way, so a second picker can't be opened on top
  // of the first. The icons turn muted in the same state.
  const isInactive = disabled || selecting;
  return (
    <View className="w-[204px] max-w-full rounded-2xl border border-ostrel-border bg-ostrel-surface-raised p-1">
      {rows.map(({ source, icon, label }) => (
        <Pressable
          key={source}
          accessibilityRole="button"
          disabled={isInactive}
          onPress={() => void selectAttachment(source)}
          className="min-h-11 flex-row items-center gap-3 rounded-xl px-3 active:opacity-65"
        >
          <PresentationIcon name={icon} size={19} color={isInactive ? colors.muted : colors.secondary} />
          <ProductText role="body">{t(label)}</ProductText>
        </Pressable>
      ))}
    </View>
  );
}

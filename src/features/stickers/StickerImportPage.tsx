/*
 * Lets the user pick many pictures, preview, crop or remove them, and upload them together as
 * stickers. The items and their upload live in `useStickerImport`; this page only keeps which
 * picture is being cropped or previewed and which problem is shown. Each of these is a text whose
 * empty value means closed. Picked pictures go to `add`, the editor's result to `update`, and the
 * button in the footer calls `submit`, which handles the pending pictures.
 */
import type { Href } from "expo-router";
import { useState, type ReactNode } from "react";
import { Pressable, useWindowDimensions, View } from "react-native";
import { StickerGrid } from "@/conversation/stickers/StickerGrid";
import { StickerMedia } from "@/conversation/stickers/StickerMedia";
import type { PhoneStickerDraft } from "@/conversation/stickers/stickerOperations";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BeingAvatarEditor } from "@/ui/crop/BeingAvatarEditor";
import { AppFeedback } from "@/ui/feedback";
import { PageFooter, PrimaryButton, ProductButton, Text } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { useRecoverableImagePicker } from "@/ui/pickers";
import { FeedbackModal } from "@/ui/sheets";
import { StickerPageFrame } from "./StickerPageFrame";
import { useStickerImport } from "./useStickerImport";

type StickerImportPageProps = {
  /** The being whose stickers these are; "" for the user's own. */
  beingId: string;
  /** Uploads one picture. Rejects with the text to show beside that picture. */
  onImport: (draft: PhoneStickerDraft) => Promise<void>;
  /** The page that lists the stickers. */
  stickers: Href;
  /**
   * Called by the back button, and handed to the import for closing the page after success.
   */
  onClose: () => void;
};

/** Makes stickers from many pictures at once. The page closes when all of them have succeeded. */
export function StickerImportPage(props: StickerImportPageProps) {
  const { t } = useTranslation();
  const { items, pending, progress, submitting, submit, update, add, remove } = useStickerImport(props);
  const [problem, setProblem] = useState("");
  const [croppingId, setCroppingId] = useState("");
  const [previewed, setPreviewed] = useState("");
  // Looked up anew in each render, so the editor gets the item's latest crop and disappears if the
  // item is gone.
  const cropping = items.find(({ id }) => id === croppingId);
  // The picker counts as hidden while a picture is being cropped or the upload runs, as the set of
  // pictures shouldn't grow then.
  const choose = useRecoverableImagePicker({
    place: "stickers",
    visible: !cropping && !submitting,
    multiple: true,
    onPicked: add,
    onError: () => setProblem(t("avatar.readFailed")),
  });

  // True only if nothing but failed pictures is left. With two failures the button offers a retry;
  // once a new draft is added, it says confirm again, and submitting sends all three.
  const hasFailed = pending.length > 0 && pending.every(({ status }) => status === "failed");
  // A running upload comes first, because `pending` shrinks while pictures are processed and could
  // consist of failures alone.
  const submitText = submitting ? "progress" : hasFailed ? "retry" : "confirm";
  // The same two buttons serve both layouts: stacked at full width while the page is empty, with
  // the library emphasized, and later side by side, both secondary.
  const pickButtons = (["library", "files"] as const).map((source) => {
    const label = t(source === "library" ? "avatar.chooseFromLibrary" : "phone.stickerImport.chooseFiles");
    const action = { accessibilityLabel: label, disabled: submitting, onPress: () => void choose(source) };
    return (
      <View key={source} className={items.length ? "flex-1" : "w-full"}>
        <ProductButton
          variant={items.length || source === "files" ? "secondary" : "primary"}
          icon={source === "library" ? "image" : "folder"}
          label={label}
          action={action}
        />
      </View>
    );
  });

  // Going back is possible during an upload, which then continues without the page. If none is
  // running, the import drops its pictures when the page unmounts.
  return (
    <StickerPageFrame title={t("phone.stickers.batchAdd")} onBack={props.onClose}>
      {items.length === 0 ? (
        <View className="flex-1 items-center justify-center gap-3 px-10">
          <TiltedCards />
          {pickButtons}
        </View>
      ) : (
        <>
          <View className="flex-row gap-3 px-5 pt-3">{pickButtons}</View>
          <View className="flex-1">
            <StickerGrid
              mode="draft"
              disabled={submitting}
              onError={setProblem}
              stickers={items
                .filter(({ status }) => status !== "success")
                .map(({ id, original, cropped, status, error }) => {
                  // The crop is shown in place of the picked picture, and it is also what gets
                  // uploaded.
                  const { uri } = cropped ?? original;
                  // Only drafts can be cropped, so a failed picture is sent again exactly as
                  // before. GIFs are left out, since they are uploaded as picked.
                  const isCroppable = status === "draft" && original.mimeType !== "image/gif";
                  return {
                    id,
                    uri,
                    error,
                    busy: status === "processing",
                    // Holds the address rather than the id, so the preview doesn't follow later
                    // changes to the item.
                    onPreview: () => setPreviewed(uri),
                    // Removes the picture from the import only; nothing that has become a sticker
                    // is listed here.
                    onRemove: () => remove(id),
                    onCrop: isCroppable ? () => setCroppingId(id) : undefined,
                  };
                })}
            />
          </View>
          <PageFooter plain className="px-5 pb-4 pt-2">
            <PrimaryButton
              label={t(`phone.stickerImport.${submitText}`, { count: pending.length, ...progress })}
              icon={hasFailed ? "refresh-cw" : "check"}
              busy={submitting}
              disabled={submitting || pending.length === 0}
              onPress={() => void submit()}
            />
          </PageFooter>
        </>
      )}
      {cropping && (
        <BeingAvatarEditor
          visible
          target="sticker"
          fixedImage
          initialImage={cropping.cropped ?? cropping.original}
          onClose={() => setCroppingId("")}
          onConfirm={(cropped) => update(cropping.id, { cropped })}
          onRestoreOriginal={
            cropping.cropped &&
            (() => {
              // Without a crop, the upload starts from `original` again, which cropping never
              // overwrites. The editor is closed as well.
              update(cropping.id, { cropped: undefined });
              setCroppingId("");
            })
          }
        />
      )}
      <Preview uri={previewed} onClose={() => setPreviewed("")} />
      <AppFeedback message={problem} onDismiss={() => setProblem("")} />
    </StickerPageFrame>
  );
}

/**
 * Shows one picture large above the page. An empty `uri` hides it. The whole surface is the close
 * button, so the label at the bottom needs no handler of its own.
 */
function Preview({ uri, onClose }: { uri: string; onClose: () => void }): ReactNode {
  // May differ from `uri`, so the picture is drawn only when this address isn't empty.
  const shown = useDisplayUri(uri);
  const { t } = useTranslation();
  // The picture is a square 80 narrower than the window: 310 for a width of 390, which leaves 40
  // on either side.
  const { width } = useWindowDimensions();
  return (
    <FeedbackModal visible={uri !== ""} transparent animationType="fade" onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("common.close")}
        onPress={onClose}
        className="flex-1 items-center justify-center gap-6 bg-ostrel-overlay"
      >
        {shown !== "" && <StickerMedia uri={shown} visible style={{ width: width - 80, height: width - 80 }} />}
        <View className="rounded-full bg-ostrel-surface-raised px-6 py-2.5">
          <Text className="font-geist-medium text-[15px]/[22px] text-ostrel-ink">{t("common.close")}</Text>
        </View>
      </Pressable>
    </FeedbackModal>
  );
}

/** An illustration for the empty page. */
function TiltedCards() {
  const { colors } = useTheme();
  // The outer cards are turned 12 degrees away from each other and sit 14 lower than the middle
  // one, which gives a fan. The icon names also serve as keys and must stay distinct.
  const cards = [
    { icon: "image", turn: "-12deg", shift: 14 },
    { icon: "heart", turn: "0deg", shift: 0 },
    { icon: "smile", turn: "12deg", shift: 14 },
  ];
  // Pure decoration, hence hidden from screen readers. The negative margins make the cards
  // overlap.
  return (
    <View aria-hidden className="mb-6 flex-row">
      {cards.map(({ icon, turn, shift }) => (
        <View
          key={icon}
          className="-mx-2 size-20 items-center justify-center rounded-2xl border border-ostrel-border bg-ostrel-surface-raised"
          style={{ transform: [{ translateY: shift }, { rotate: turn }] }}
        >
          <PresentationIcon name={icon} size={30} color={colors.accent} />
        </View>
      ))}
    </View>
  );
}

/*
 * Lets the user frame an image and hands the caller either the crop or a request to remove the
 * avatar. `Editor` settles which image is shown and in which mode, and `CropStage` shows it and
 * lends out a function that reads the frame. On confirming, that reading goes to the cropper, and
 * `useHandOver` passes the result to `onConfirm` and then closes the editor. Cropping and removing
 * share one `run`, whose `busy` flag disables the controls, but not the header's close button. An
 * editor can therefore vanish in the middle of its work, and the steps after each wait allow for
 * that.
 */
import { useMemo, useRef, useState } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { textOfFailure } from "@/core/shared/text";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { beingAvatarCache, userAvatarCache } from "@/data/media/imageCaches";
import type { ImageDraft } from "@/session/account/imageEdits";
import { PresentationIcon } from "@/slots/seam";
import { avatarBackgroundColors, useTheme } from "@/slots/theme";
import { PrimaryButton, ProductButton, ProductHeader, ProductOption, ProductText } from "../kit";
import { useImageCache } from "../media/useImageCache";
import { useImageSize } from "../media/useImageSize";
import { imagePickFailureText, useRecoverableImagePicker, type ImageFileHandle } from "../pickers";
import { FeedbackModal } from "../sheets";
import { KeyboardSafeAreaView } from "../surface";
import { ColorChoice, isColor } from "./ColorChoice";
import type { CropMode } from "./cropGeometry";
import { createImageCropper } from "./cropImage";
import { CropStage, type ReadCrop } from "./CropStage";
import { useSquareComposer } from "./useSquareComposer";

type EditorProps = {
  /** The user can't choose another image. */
  fixedImage?: boolean;
  /**
   * Outranks the stored avatar below, and keeps the cache from being asked for it.
   */
  initialImage?: ImageFileHandle | ImageDraft;
  /** The current avatar: its file, and the reference under which the server knows it. */
  initialImageUri?: string;
  initialAvatarRef?: string;
  /**
   * Called by the close button, by the modal's own close request and after a successful hand-over.
   */
  onClose: () => void;
  /** Drops an earlier crop; the caller closes the editor. */
  onRestoreOriginal?: () => void;
  /** Called before and after the system's picker opens: Android may end the app behind it. */
  onBeforeChoose?: () => unknown;
  onPickerSettled?: () => void;
} & (
  | { target: "sticker"; onConfirm: (image: ImageDraft) => unknown }
  | { target?: "user"; onConfirm: (edit: ImageDraft | { remove: true }) => unknown }
);

type BeingAvatarEditorProps = EditorProps & {
  visible: boolean;
  /** "screen" when the editor is a whole screen of its own. */
  presentation?: "screen";
};

/** Frames an image before it becomes an avatar or a sticker. It closes itself once the caller has taken the result. */
export function BeingAvatarEditor({ visible, presentation, ...editor }: BeingAvatarEditorProps) {
  // Returning null unmounts the editor. That drops the picked image, mode and colour, and tells a
  // hand-over still under way to stop.
  if (presentation === "screen") return visible ? <Editor {...editor} /> : null;
  return (
    <FeedbackModal
      visible={visible}
      animationType="slide"
      statusBarTranslucent
      navigationBarTranslucent
      avoidKeyboard
      onRequestClose={editor.onClose}
    >
      <Editor {...editor} />
    </FeedbackModal>
  );
}

function Editor(props: EditorProps) {
  const { target, initialImage, initialImageUri, initialAvatarRef = "", onClose } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isSticker = target === "sticker";

  const [picked, setPicked] = useState<ImageFileHandle>();
  // An omitted target isn't the same as "user": it reads the other cache and gets no round guide.
  // It still isn't a sticker, so it keeps the square and fit modes and the removal.
  const cache = target === "user" ? userAvatarCache : beingAvatarCache;
  const current = useImageCache(cache, initialImage || initialImageUri ? "" : initialAvatarRef);
  // The latest pick comes first, then the image the caller gave, then the stored file. A stored
  // file counts as JPEG whatever it holds, so `isGif` is false for it.
  const source = picked ?? initialImage ?? { uri: initialImageUri || current.uri, mimeType: "image/jpeg" };
  const { uri, mimeType } = source;
  // A GIF sticker can't be moved or cropped on the stage, so that it leaves with its frame
  // untouched. The hint and the failure text differ for GIFs as well.
  const isGif = mimeType === "image/gif";

  const [whole, setWhole] = useState(false);
  // `whole` matters only for avatars, since a sticker never shows the choice that sets it.
  const mode: CropMode = isSticker ? "free" : whole ? "fit" : "square";
  // Holds the text as typed, so it may be an unfinished colour. Whoever uses it has to ask
  // `isColor` first.
  const [color, setColor] = useState(avatarBackgroundColors.white);
  const [problem, setProblem] = useState("");
  const [busy, run] = useOneAtATime();
  // Stays null until the stage has been measured.
  const readCrop = useRef<ReadCrop>(null);
  const { compose, element: composer } = useSquareComposer();
  // The cropper remembers its last cut, so pressing Done again after a failed save needn't encode
  // anew. The dependencies are the two strings because `source` can be a new object on every
  // render.
  const crop = useMemo(() => createImageCropper({ uri, mimeType }, compose), [uri, mimeType, compose]);
  const { size, failed: isUnreadable } = useImageSize(uri);
  // A problem from the user's last action hides the one about an unreadable image.
  const message = problem || (isUnreadable ? t("avatar.readFailed") : "");

  const choose = useRecoverableImagePicker({
    place: "avatar",
    visible: !props.fixedImage,
    // A new image has a new `uri`, which remounts the stage through its key and makes a new
    // cropper. The chosen mode and colour stay.
    onPicked: (image) => {
      setProblem("");
      setPicked(image);
    },
    onError: (failure) => setProblem(imagePickFailureText(failure, "avatar.readFailed")),
    onBeforeChoose: props.onBeforeChoose,
    onPickerSettled: props.onPickerSettled,
  });

  const handOver = useHandOver({ onClose, setProblem, unreadable: isGif ? "avatar.readFailed" : "avatar.cropFailed" });
  // The colour counts only in fit mode: a half-typed "#FFF" blocks Done there, but not after
  // switching back to the square.
  const ready = size && !busy && (mode !== "fit" || isColor(color));
  const confirmCrop = () => {
    // Read before the work begins, so the crop is what the user saw when pressing Done.
    const seen = readCrop.current?.();
    if (ready && seen) void run(() => handOver(() => crop({ mode, color, ...seen }), props.onConfirm));
  };
  // A freshly picked image isn't the avatar yet, so there is nothing to remove while it is shown.
  const hasAvatar = !picked && Boolean(initialImage || initialImageUri || initialAvatarRef);
  // The header has room for one action. Removing takes the place of restoring for an existing
  // avatar; a sticker can only offer restoring.
  let aside = props.onRestoreOriginal && { label: t("avatar.restoreOriginal"), onPress: props.onRestoreOriginal };
  // Asks `props.target` and not `isSticker`, because only this check narrows `props.onConfirm` to
  // the form that accepts a removal.
  if (props.target !== "sticker" && hasAvatar) {
    // There is nothing to prepare, but going through `handOver` gives a removal the same waiting,
    // closing and error text as a crop.
    const remove = () => void run(() => handOver(async () => ({ remove: true }) as const, props.onConfirm));
    aside = { label: t("avatar.remove"), onPress: remove };
  }

  return (
    <KeyboardSafeAreaView style={[styles.editor, { backgroundColor: colors.surface }]}>
      <ProductHeader
        title={t(isSticker ? "avatar.stickerTitle" : "avatar.title")}
        backIcon="x"
        onBack={onClose}
        right={
          aside && (
            <ProductButton
              label={aside.label}
              variant="ghost"
              compact
              action={{ disabled: busy, onPress: aside.onPress }}
            />
          )
        }
      />
      <View style={[styles.stage, { backgroundColor: colors.soft }]}>
        {size ? (
          <CropStage
            key={uri}
            ref={readCrop}
            uri={uri}
            image={size}
            mode={mode}
            color={isColor(color) ? color : colors.surface}
            disabled={busy || (isSticker && isGif)}
            round={target === "user"}
          />
        ) : uri && !message ? (
          <ActivityIndicator color={colors.accent} />
        ) : (
          <ProductText tone="muted" style={styles.centred}>
            {t("avatar.empty")}
          </ProductText>
        )}
      </View>
      <View style={styles.tools}>
        {message ? (
          <ProductText role="caption" tone="danger" accessibilityRole="alert" style={styles.centred}>
            {message}
          </ProductText>
        ) : (
          size && (
            <ProductText role="caption" tone="muted" style={styles.centred}>
              {t(isSticker && isGif ? "avatar.gifHint" : "avatar.hint")}
            </ProductText>
          )
        )}
        {!isSticker && size && <FitChoice whole={whole} disabled={busy} onChange={setWhole} />}
        {mode === "fit" && size && <ColorChoice color={color} disabled={busy} onChange={setColor} />}
        {!props.fixedImage && <SourceButtons disabled={busy} onChoose={(source) => void choose(source)} />}
        <PrimaryButton label={t("common.done")} busy={busy} disabled={!ready} onPress={confirmCrop} />
      </View>
      {composer}
    </KeyboardSafeAreaView>
  );
}

type HandOver = {
  onClose: () => void;
  setProblem: (text: string) => void;
  /** The key of the text for an image that can't be prepared. */
  unreadable: string;
};

/**
 * Gives the caller the result of `prepare` and closes the editor. If either step fails, the editor stays open and shows
 * why.
 */
function useHandOver({ onClose, setProblem, unreadable }: HandOver) {
  const { t } = useTranslation();
  const isMounted = useIsMounted();
  // The comma after `Result` keeps the type parameter from being read as a JSX tag.
  return async <Result,>(prepare: () => Promise<Result>, hand: (result: Result) => unknown): Promise<void> => {
    // Clears the message of an earlier try, so it doesn't stand beside the new one's progress.
    setProblem("");
    // Tells the catch block which step failed. Before it turns true the image is at fault and a
    // fixed text is shown; afterwards it is the caller's step, whose failure brings its own text.
    let prepared = false;
    try {
      const result = await prepare();
      // If the user has closed the editor meanwhile, it must not pass on a result, or close whatever has opened since.
      if (!isMounted()) return;
      prepared = true;
      // If `hand` returns a promise, the editor waits for it, and a rejection keeps it open.
      await hand(result);
      // Storing can outlast the editor, so the check is needed a second time. Without it,
      // `onClose` could close a screen opened since.
      if (isMounted()) onClose();
    } catch (failure) {
      setProblem(prepared ? textOfFailure(failure) : t(unreadable));
    }
  };
}

/**
 * `whole` is true for "fit" and false for "fill".
 */
type FitChoiceProps = { whole: boolean; disabled: boolean; onChange: (whole: boolean) => void };

/** Whether the picture fills the frame or is seen whole. */
function FitChoice({ whole, disabled, onChange }: FitChoiceProps) {
  const { t } = useTranslation();
  return (
    <View role="radiogroup" style={styles.row}>
      {[false, true].map((fits) => (
        <ProductOption
          key={String(fits)}
          label={t(fits ? "avatar.fit" : "avatar.fill")}
          variant="segment"
          selected={whole === fits}
          style={styles.half}
          action={{ disabled, onPress: () => onChange(fits) }}
        />
      ))}
    </View>
  );
}

/**
 * The two names go unchanged to the image picker.
 */
type SourceButtonsProps = { disabled: boolean; onChoose: (source: "library" | "camera") => void };

function SourceButtons({ disabled, onChoose }: SourceButtonsProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.row}>
      {(["library", "camera"] as const).map((source) => (
        <View key={source} style={styles.half}>
          <ProductButton
            label={t(source === "library" ? "avatar.chooseFromLibrary" : "avatar.takePhoto")}
            Icon={PresentationIcon}
            icon={source === "library" ? "image" : "camera"}
            variant="secondary"
            action={{ disabled, onPress: () => onChoose(source) }}
          />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  editor: { flex: 1 },
  stage: { flex: 1, justifyContent: "center" },
  tools: { gap: 12, paddingHorizontal: 20, paddingTop: 14, paddingBottom: 12 },
  row: { flexDirection: "row", gap: 8 },
  half: { flex: 1 },
  centred: { textAlign: "center" },
});

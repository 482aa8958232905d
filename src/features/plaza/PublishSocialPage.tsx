import { Image } from "expo-image";
import { useRef, useState } from "react";
import { Pressable, View } from "react-native";
import { draftImage } from "@/conversation/attachments/compressChatImage";
import { pickFailureText } from "@/conversation/phone/useImagePreview";
import { useTranslation } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { useParameter } from "@/core/navigation/useParameter";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { useClientSettings } from "@/core/settings/clientSettings";
import { createRequestIds } from "@/core/shared/requestIds";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { uploadOf, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { askServer } from "@/session/askServer";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { AppFeedback } from "@/ui/feedback";
import { TextEditBottomSheet } from "@/ui/input";
import { ProductButton, ProductHeader, ProductPage, ProductSurface, ProductText, useGoBack } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { DEFAULT_CHAT_IMAGE_COUNT, useRecoverableImagePicker } from "@/ui/pickers";
import { ConfirmDialog } from "@/ui/sheets";
import { noteOwnPost } from "./plazaNews";

/** Pictures over a slow line take their time. */
const PUBLISH_DEADLINE_MS = 65_000;

/** Writes a post, or a comment to one. */
export function PublishSocialPage() {
  const postId = useParameter("post_id");
  const { t } = useTranslation();
  const goBack = useGoBack(postId ? { pathname: "/phone/post", params: { id: postId } } : "/phone/plaza");
  const [text, setText] = useState("");
  const [images, setImages] = useState<ChatAttachmentDraft[]>([]);
  const [sheet, setSheet] = useState({ opening: 0, visible: true });
  const typed = useRef("");
  const [state, setState] = useState({ busy: false, error: "" });
  const fail = (error: string) => setState({ busy: false, error });
  const limit = useClientSettings(({ values }) => values.upload.maxImageCount) || DEFAULT_CHAT_IMAGE_COUNT;
  const hasContent = text.trim() !== "" || images.length > 0;
  const guard = useLeaveGuard(hasContent, state.busy);
  const isMounted = useIsMounted();

  const pick = useRecoverableImagePicker({
    place: `post:${postId}`,
    visible: !sheet.visible,
    onBeforeChoose: () => setState({ busy: true, error: "" }),
    onPickerSettled: () => setState((now) => ({ ...now, busy: false })),
    async onPicked(image) {
      if (images.length >= limit) return fail(t("chat.imageUploadCountLimit", { max: limit }));
      const draft = await draftImage(image);
      setImages((now) => [...now, draft]);
    },
    onError: (failure) => fail(pickFailureText(failure)),
  });

  const [requests] = useState(createRequestIds);
  const running = useRef(false);
  async function publish(): Promise<void> {
    if (running.current || state.busy || !hasContent) return;
    running.current = true;
    setState({ busy: true, error: "" });
    const content = [text, images.map((image) => image.clientAttachmentId)];
    const [id = "", ...imageIds] = requests.idsFor(content, 1 + images.length);
    const answer = await askServer(async (client: CompanionClient) => {
      const uploads = await Promise.all(
        images.map(async (image, place) => ({ id: imageIds[place]!, ...(await uploadOf(image)) })),
      );
      const request = { id, postId, text, images: uploads };
      return postId ? client.publishSocialComment(request) : client.publishSocialPost(request);
    }, PUBLISH_DEADLINE_MS);
    running.current = false;
    if (answer.kind === "answered" && !postId) noteOwnPost();
    if (!isMounted()) return;
    if (answer.kind === "failed") return fail(companionRPCErrorMessage(answer.failure, "social.failed"));
    setState({ busy: false, error: "" });
    if (answer.kind === "answered") guard.leave(goBack);
  }

  const prompt = t(postId ? "social.commentPlaceholder" : "social.placeholder");
  const publishLabel = t(state.busy ? "social.saving" : "social.publish");
  const closeSheet = () => setSheet((now) => ({ ...now, visible: false }));
  return (
    <ProductPage scroll contentClassName="pb-10">
      <ProductHeader
        title={t(postId ? "social.writeComment" : "social.writePost")}
        onBack={goBack}
        right={
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={publishLabel}
            disabled={state.busy || !hasContent}
            onPress={() => void publish()}
            className="min-h-11 min-w-11 items-end justify-center px-3 active:opacity-65"
          >
            <ProductText role="label" tone={state.busy || !hasContent ? "muted" : "accent"}>
              {publishLabel}
            </ProductText>
          </Pressable>
        }
      />
      <View className="gap-4 px-5 pt-3">
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("social.content")}
          disabled={state.busy}
          onPress={() => setSheet(({ opening }) => ({ opening: opening + 1, visible: true }))}
          className="active:opacity-65"
        >
          <ProductSurface className="min-h-36 p-4">
            <ProductText tone={text ? undefined : "muted"} className="leading-6">
              {text || prompt}
            </ProductText>
          </ProductSurface>
        </Pressable>
        <View className="flex-row flex-wrap gap-3">
          {images.map((image) => (
            <PickedImage
              key={image.clientAttachmentId}
              uri={image.uri}
              disabled={state.busy}
              onRemove={() => setImages(images.filter((one) => one !== image))}
            />
          ))}
        </View>
        {images.length < limit && (
          <View className="flex-row gap-3">
            <AddButton label={t("social.addImage")} disabled={state.busy} onPress={() => void pick("library")} />
            <AddButton label={t("social.camera")} disabled={state.busy} onPress={() => void pick("camera")} />
          </View>
        )}
      </View>
      <TextEditBottomSheet
        key={sheet.opening}
        visible={sheet.visible}
        value={text}
        title={t("social.content")}
        contentLabel={prompt}
        confirmLabel={t("common.confirm")}
        allowEmpty
        disabled={state.busy}
        onDraftChange={(draft) => void (typed.current = draft)}
        onConfirm={(draft) => {
          setText(draft);
          closeSheet();
        }}
        onClose={() => {
          // A touch beside the sheet mustn't cost the first words of a post.
          if (!text) setText(typed.current);
          closeSheet();
        }}
      />
      <ConfirmDialog
        visible={guard.isAsking}
        variant="destructive"
        title={t("social.unsavedTitle")}
        message={t("social.unsavedMessage")}
        confirmLabel={t("social.discard")}
        onCancel={guard.stay}
        onConfirm={() => guard.leave(goBack)}
      />
      <AppFeedback message={state.error} onDismiss={() => setState((now) => ({ ...now, error: "" }))} />
    </ProductPage>
  );
}

type AddButtonProps = { label: string; disabled: boolean; onPress: () => void };

const AddButton = ({ label, disabled, onPress }: AddButtonProps) => (
  <View className="flex-1">
    <ProductButton variant="secondary" label={label} action={{ accessibilityLabel: label, disabled, onPress }} />
  </View>
);

type PickedImageProps = { uri: string; disabled: boolean; onRemove: () => void };

function PickedImage({ uri, disabled, onRemove }: PickedImageProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const shown = useDisplayUri(uri);
  return (
    <View className="size-24 overflow-hidden rounded-xl bg-ostrel-soft">
      {shown !== "" && <Image source={{ uri: shown }} contentFit="cover" style={{ flex: 1 }} />}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("social.removeImage")}
        disabled={disabled}
        hitSlop={8}
        onPress={onRemove}
        className="absolute right-1 top-1 size-7 items-center justify-center rounded-full bg-ostrel-surface active:opacity-65"
      >
        <PresentationIcon name="x" size={15} color={colors.ink} />
      </Pressable>
    </View>
  );
}

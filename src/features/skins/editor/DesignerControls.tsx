/*
 * Renders what sits below the designer conversation: an optional notice, at most one pill that
 * offers adapting or continuing, an activity line and the chat composer. The page above passes in
 * derived state as `page` and the actions with their pending flags as `requests`, while the skin
 * store adds the compatibility verdict and the requested environments. User input leaves through
 * `requests.send`, `requests.resume` and `requests.stop`; the only state kept here is whether the
 * skin was outdated when it was first seen.
 */
import { useEffect, useState } from "react";
import { Keyboard, View } from "react-native";
import { ChatFileUploadMenuItem } from "@/conversation/attachments/ChatFileUploadMenuItem";
import { ChatComposer } from "@/conversation/composer";
import { conversationColumn } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { parseRecord, textOf } from "@/core/shared/json";
import type { SkinEditor } from "@/skins/designer/editorStore";
import type { editorPageState } from "@/skins/designer/pageState";
import { skinCompilerVersion } from "@/skins/project/format";
import { useSkinStore, type SkinRecord } from "@/skins/workspace/state";
import { chatDefinition } from "@/slots/runtime";
import { ProductText } from "@/ui/kit";
import { Pill } from "./Pill";
import { ActivityLine, SkinActivityLine } from "./SkinActivityLine";
import { isRequested, type useDesignRequests } from "./useDesignRequests";

/**
 * `page` and `requests` take their types from the functions that produce them, so a change there
 * shows up here as a type error.
 */
type DesignerControlsProps = {
  skinId: string;
  userId: string;
  skin: SkinRecord | undefined;
  editor: SkinEditor | undefined;
  page: ReturnType<typeof editorPageState>;
  requests: ReturnType<typeof useDesignRequests>;
  /** Key under which the composer stores its text. */
  draftKey: string;
  /**
   * While false, the composer can neither send nor edit its draft, and the adaptation pill and
   * attachment item are disabled.
   */
  canEdit: boolean;
  isMenuOpen: boolean;
  setMenuOpen: (isOpen: boolean) => void;
};

/**
 * Everything below the conversation with the designer: the skin's status, the designer's activity, and the composer.
 */
export function DesignerControls(props: DesignerControlsProps) {
  const { skinId, userId, skin, editor, page, requests, draftKey, canEdit, isMenuOpen, setMenuOpen } = props;
  const { running, waiting, ready, canInteract, canContinue, runId } = page;
  const { submitting, preparingSince, stopPending } = requests;
  const { t } = useTranslation();
  // Undefined as long as the store holds no verdict for this skin.
  const verdict = useSkinStore((state) => state.compatibility[skinId]?.status);
  // When editing becomes locked, the keyboard and the attachment menu would otherwise stay open
  // over a composer that takes no input. This also runs on mount if editing is locked from the
  // start.
  useEffect(() => {
    if (canEdit) return;
    Keyboard.dismiss();
    setMenuOpen(false);
  }, [canEdit, setMenuOpen]);

  // The verdict comes before the preview error: with "invalid" the notice is
  // `skinStudio.noValidPreview` even if `previewError` is set. A missing verdict, or one that
  // isn't in `noticeKeys`, falls through to the preview error, and an empty string means no
  // notice.
  const notice = noticeKeys[verdict ?? ""] ?? (editor?.previewError ? "skinStudio.updateFailed" : "");
  const offersAdaptation = useOffersAdaptation(skin);
  // A request that hasn't reached the server yet can't be stopped.
  const canStop = running && !submitting;
  // Turns the outcome into a boolean instead of letting the promise reject: true once the stop
  // went through, false after the error text has been set for the page to show.
  const stopReply = () =>
    requests.stop(runId).then(
      () => true,
      () => {
        requests.setErrorText(t("skinStudio.failed"));
        return false;
      },
    );
  // The hint about the connection or environment comes first, so a run in progress is only named
  // when the user could otherwise interact.
  const disabledPlaceholder = !canInteract
    ? t(editor?.connectionError ? "skinStudio.connectionInputHint" : "skinStudio.environmentInputHint")
    : running || stopPending
      ? t("skinStudio.designInputHint")
      : undefined;
  // The adaptation pill takes the place of the continue pill. Resuming reads the run of the last
  // item without a check, so `canContinue` may only be true when there is at least one item. While
  // a stop is pending, the stop button stays visible but can't be pressed again, even if `running`
  // has already turned false.
  return (
    <View>
      {notice !== "" && (
        <ProductText role="caption" tone="secondary" aria-live="polite" className="px-5 py-1 text-center">
          {t(notice)}
        </ProductText>
      )}
      {offersAdaptation ? (
        <View style={conversationColumn} className="items-center gap-2 px-5 py-2">
          <ProductText role="caption" tone="secondary" className="text-center">
            {t("skinStudio.adaptationHint")}
          </ProductText>
          <Pill
            icon="refresh-cw"
            label={t("skinStudio.adaptAction")}
            disabled={!canEdit}
            onPress={() => void requests.send(t("skinStudio.adaptationRequest"), [])}
          />
        </View>
      ) : (
        canContinue && (
          <View className="items-center py-2">
            <Pill
              icon="rotate-ccw"
              label={t("skinStudio.continueDesign")}
              disabled={!canInteract || stopPending}
              onPress={() => void requests.resume(page.items.at(-1)!.runId)}
            />
          </View>
        )
      )}
      {preparingSince > 0 ? (
        <ActivityLine isBusy text={t("skinStudio.activity.preparing")} startedAt={preparingSince} />
      ) : (
        <SkinActivityLine {...{ skinId, runId, running, waiting, ready }} studio={editor?.studio} />
      )}
      <ChatComposer
        draftKey={draftKey}
        canSend={skin !== undefined && canEdit}
        allowDraftEditing={canEdit}
        activeUserId={userId}
        placeholder={t(waiting ? "skinStudio.waitForAnswers" : "skinStudio.composerPlaceholder")}
        disabledPlaceholder={disabledPlaceholder}
        footerText={t("skinStudio.draftOnly")}
        sendMessage={requests.send}
        showStopReply={canStop || stopPending}
        canStopReply={canStop}
        stopPending={stopPending}
        stopReply={stopReply}
        attachmentsEnabled
        attachmentMenuOpen={isMenuOpen}
        onAttachmentMenuOpenChange={setMenuOpen}
        extraItems={(imageCount, onSelected) => (
          <ChatFileUploadMenuItem
            takesFiles={false}
            imageCount={imageCount}
            onAttachmentsSelected={onSelected}
            disabled={!canEdit}
          />
        )}
      />
    </View>
  );
}

/**
 * Verdicts without an entry here produce no notice of their own.
 */
const noticeKeys: Record<string, string> = { invalid: "skinStudio.noValidPreview", error: "skinStudio.previewFailed" };

/**
 * True if the skin was made for another version when its page opened. False again once the user has sent the designer a
 * request under the current version.
 */
function useOffersAdaptation(skin: SkinRecord | undefined): boolean {
  const environments = useSkinStore((state) => skin && state.requestedEnvironments[skin.id]);
  // Undefined means not judged yet, which is different from false.
  const [wasOutdated, setWasOutdated] = useState<boolean>();
  // Judged once, on the first render that has a skin, and then kept, so later changes to the
  // stored project don't alter the answer. Setting state during render is fine here because the
  // check for undefined stops it from repeating.
  if (skin && wasOutdated === undefined) setWasOutdated(isOutdated(skin));
  return skin !== undefined && wasOutdated === true && !isRequested(environments);
}

function isOutdated({ projectJson }: SkinRecord): boolean {
  const stored = parseRecord(projectJson);
  const [presentation, compiler] = [textOf(stored?.presentationVersion), textOf(stored?.compilerVersion)];
  // A project that names neither version counts as outdated. If only one is named, that one
  // decides alone: an empty presentation version with the current compiler version gives false.
  if (!presentation && !compiler) return true;
  return (
    (presentation !== "" && presentation !== chatDefinition.version) ||
    (compiler !== "" && compiler !== skinCompilerVersion)
  );
}

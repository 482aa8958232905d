import { Stack, useFocusEffect, useLocalSearchParams, useRouter } from "expo-router";
import { useCallback, useEffect, useMemo, useRef, useState, useSyncExternalStore } from "react";
import { Keyboard, Pressable, StyleSheet, View } from "react-native";
import { ChatComposer } from "@/conversation/composer";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { conversationColumn, MessageMarkdown, messageListContentStyle } from "@/conversation/messages";
import { useMessageWindow } from "@/conversation/phone/useMessageWindow";
import { MessageViewport, type ViewportActions } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { parseRecord, textOf } from "@/core/shared/json";
import { AppFeedback } from "@/presentation/feedback";
import { ProductHeader, ProductPage, ProductText, useGoBack } from "@/presentation/kit";
import { chatDefinition } from "@/presentation/runtime";
import { PresentationIcon, PresentationScope } from "@/presentation/seam";
import { ConfirmDialog } from "@/presentation/sheets";
import { useTheme } from "@/presentation/theme";
import { useAppStore } from "@/session/store";
import { skinSystemRuntime } from "../builds/compileSkin";
import { SkinStudioAccess } from "../pages/SkinStudioAccess";
import { useSkinPreviewEnvironment } from "../pages/useSkinPreviewEnvironment";
import { previewScenes, skinPreviewPages } from "../previews/scenes";
import { skinCompilerVersion } from "../project/format";
import { noConnection } from "../studio/StudioConnection";
import { useSkinStore, type SkinRecord } from "../workspace/state";
import { refreshSkins } from "../workspace/workspace";
import type { SkinAnswer, SkinQuestionGroup } from "./conversation.types";
import { retainSkinConversation } from "./conversations";
import { useSkinEditors } from "./editorStore";
import { editorPageState } from "./pageState";
import { ActivityLine, SkinActivityLine } from "./SkinActivityLine";
import { maintainSkinEditor } from "./skinEditors";
import { SkinImagePicker } from "./SkinImagePicker";
import { SkinMessageImage, SkinMessagePreview } from "./SkinPictures";
import { SkinQuestionCard, startAnswers, type QuestionDraft } from "./SkinQuestionCard";
import { previewPageId, SkinAssistantTimeline, SkinInterruptedAttempts } from "./SkinTimeline";
import { groupSkinMessages, type SkinMessageGroup } from "./timeline";
import { isRequested, useDesignRequests } from "./useDesignRequests";

/** Where the user designs a skin in conversation. It always shows the built-in look: no skin can break its own editor. */
export function SkinEditorPage() {
  const parameter = useLocalSearchParams<{ skinId: string }>().skinId;
  const skinId = (Array.isArray(parameter) ? parameter[0] : parameter) ?? "";
  const userId = useAppStore((state) => state.userId) ?? "";
  return (
    <SkinStudioAccess>
      <PresentationScope pageKind="chat" runtime={skinSystemRuntime} systemBars={false}>
        <SkinEditorContent key={`${userId} ${skinId}`} skinId={skinId} userId={userId} />
      </PresentationScope>
    </SkinStudioAccess>
  );
}

const itemKey = ({ role, runId, id }: SkinMessageGroup) => (role === "user" ? `user:${runId}` : id);
const noticeKeys: Record<string, string> = { invalid: "skinStudio.noValidPreview", error: "skinStudio.previewFailed" };

/** Whether a skin was made for another version of the app. */
function isOutdated(skin: SkinRecord | undefined): boolean {
  if (!skin) return false;
  const stored = parseRecord(skin.projectJson);
  const [presentation, compiler] = [textOf(stored?.presentationVersion), textOf(stored?.compilerVersion)];
  if (!presentation && !compiler) return true;
  return (
    (presentation !== "" && presentation !== chatDefinition.version) ||
    (compiler !== "" && compiler !== skinCompilerVersion)
  );
}

function useConversation(skinId: string, isThere: boolean) {
  const [hasFailed, setFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  useFocusEffect(
    useCallback(() => {
      let isInFront = true;
      refreshSkins().catch(() => undefined);
      setFailed(false);
      const { promise, release } = retainSkinConversation(skinId);
      promise.catch(() => isInFront && setFailed(true));
      return () => {
        isInFront = false;
        release();
      };
      // eslint-disable-next-line react-hooks/exhaustive-deps -- another attempt asks again, and so does a skin that comes back
    }, [skinId, isThere, attempt]),
  );
  return { hasFailed, dismiss: () => setFailed(false), retry: () => setAttempt((count) => count + 1) };
}

/** Keeps the skin linked with the designer for as long as the page is open. */
function useSkinEditor(skin: SkinRecord | undefined, skinId: string) {
  const environment = useSkinPreviewEnvironment(skinId);
  const latest = useRef({ environment, skin });
  useEffect(() => {
    latest.current = { environment, skin };
  });
  const isThere = skin !== undefined;
  useEffect(() => {
    const { skin } = latest.current;
    return isThere && skin ? maintainSkinEditor(skin, () => latest.current.environment) : undefined;
  }, [isThere, skinId]);
  useSkinEditors((state) => state.revision);
  const editor = useSkinEditors((state) => state.editors[skinId]);
  const { phase } = useSyncExternalStore(
    editor?.connection.subscribe ?? (() => () => undefined),
    editor?.connection.getSnapshot ?? (() => noConnection),
  );
  return { editor, phase };
}

function SkinEditorContent({ skinId, userId }: { skinId: string; userId: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/skins");
  const skin = useSkinStore(({ workspace }) => workspace.skins.find(({ id }) => id === skinId));
  const isLoaded = useSkinStore((state) => state.loaded);
  const conversation = useSkinStore((state) => state.conversations[skinId]);
  const verdict = useSkinStore((state) => state.compatibility[skinId]?.status);
  const environments = useSkinStore((state) => state.requestedEnvironments[skinId]);
  const history = useConversation(skinId, skin !== undefined);
  const { editor, phase } = useSkinEditor(skin, skinId);
  const viewport = useRef<ViewportActions>(null);
  const requests = useDesignRequests(skinId, userId, () => viewport.current?.follow());
  const { submitting, preparingSince, stopPending, stoppedRunId, errorText, setErrorText } = requests;
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [leaveError, setLeaveError] = useState("");
  const [drafts, setDrafts] = useState<Record<string, QuestionDraft>>({});
  const [wasOutdated, setWasOutdated] = useState<boolean>();
  if (skin && wasOutdated === undefined) setWasOutdated(isOutdated(skin));

  const link = editor && {
    ...editor,
    isConnected: phase === "connected",
    isConnecting: editor.connecting !== undefined,
    canActivate: editor.activate !== undefined,
  };
  const page = editorPageState(conversation, requests.run, link, { submitting, stopPending, stoppedRunId });
  const { running, waiting, ready, canInteract, canContinue, runId } = page;
  const isSameUser = useAppStore((state) => state.userId === userId);
  // What hasn't left the device yet is no reason to stay: it waits in the composer.
  const isAtWork = (running && preparingSince === 0) || stopPending;
  const leaving = useLeaveGuard(isAtWork && isSameUser);
  const canEdit = page.canEdit && !leaving.isAsking;
  // A request that is still on its way can't be stopped, so nothing offers it.
  const canStop = running && !submitting;

  useEffect(() => {
    if (canEdit) return;
    Keyboard.dismiss();
    setMenuOpen(false);
  }, [canEdit]);

  const groups = useMemo(() => groupSkinMessages(page.items), [page.items]);
  const scopeKey = `skin:${userId}:${skinId}`;
  const { viewport: window } = useMessageWindow({ data: groups, scopeKey, itemKey });
  const titles = useMemo(
    () => Object.fromEntries(skinPreviewPages(previewScenes).map(({ id, title }) => [id, title])),
    [],
  );
  const hasHistory = conversation?.loaded ?? false;
  const notice = noticeKeys[verdict ?? ""] ?? (editor?.previewError ? "skinStudio.updateFailed" : "");
  const offersAdaptation = skin !== undefined && wasOutdated === true && !isRequested(environments);
  const hasTrouble = Boolean(editor?.connectionError) && !editor?.ready;

  async function stopAndLeave(): Promise<void> {
    if (stopPending || submitting) return;
    // Nobody is held on this page by a server that can't be reached.
    if (leaveError) return leaving.leave(goBack);
    try {
      await requests.stop(runId);
      leaving.leave(goBack);
    } catch {
      setLeaveError(t("skinStudio.stopFailed"));
    }
  }
  async function stopReply(): Promise<boolean> {
    try {
      await requests.stop(runId);
      return true;
    } catch {
      setErrorText(t("skinStudio.failed"));
      return false;
    }
  }

  const title = page.obstacle && (isLoaded || skin) ? t(page.obstacle) : (skin?.name ?? t("skinStudio.editorTitle"));
  const header = (
    <ProductHeader
      title={title}
      onBack={goBack}
      right={
        hasTrouble ? (
          <HeaderLink label={t("skinStudio.retryPreparation")} onPress={() => editor?.retry?.()} />
        ) : (
          <HeaderLink
            label={t("skinStudio.preview")}
            disabled={!skin}
            onPress={() => router.push({ pathname: "/skins/[skinId]/preview", params: { skinId } })}
          />
        )
      }
    />
  );
  if (isLoaded && !skin) {
    return (
      <ProductPage>
        {header}
        <ProductText tone="secondary" className="p-8 text-center">
          {t("skinStudio.unavailable")}
        </ProductText>
      </ProductPage>
    );
  }

  const disabledPlaceholder = !canInteract
    ? t("skinStudio.environmentInputHint")
    : running || stopPending
      ? t("skinStudio.designInputHint")
      : undefined;
  const controls = (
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
        draftKey={scopeKey}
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
        failedDraft=""
        onFailedDraftConsumed={() => undefined}
        attachmentsEnabled
        attachmentMenuOpen={isMenuOpen}
        onAttachmentMenuOpenChange={setMenuOpen}
        extraItems={(imageCount, onSelected) => (
          <SkinImagePicker imageCount={imageCount} onAttachmentsSelected={onSelected} disabled={!canEdit} />
        )}
      />
    </View>
  );

  const answering = {
    drafts,
    change: (id: string, draft: QuestionDraft) => setDrafts((all) => ({ ...all, [id]: draft })),
    submit: requests.answer,
    canSubmit: canInteract && !submitting && !stopPending,
  };
  const isHistoryLost = hasHistory && history.hasFailed;
  return (
    <ProductPage edges={["top"]}>
      <Stack.Screen options={{ gestureEnabled: !isAtWork }} />
      {header}
      <ChatKeyboardLayout style={styles.fill} composer={controls}>
        {hasHistory && groups.length === 0 ? (
          <View className="flex-1 items-center justify-center gap-2 px-10">
            <ProductText role="heading" className="text-center">
              {t("skinStudio.editorEmpty")}
            </ProductText>
            <ProductText tone="secondary" className="text-center">
              {t("skinStudio.editorDescription")}
            </ProductText>
          </View>
        ) : hasHistory || groups.length > 0 ? (
          <MessageViewport
            window={window}
            initialIntent={{ kind: "latest" }}
            waitForInitialPosition
            actionsRef={viewport}
            extraData={[drafts, answering.canSubmit]}
            contentContainerStyle={messageListContentStyle}
            renderItem={({ item }) => <Row group={item} titles={titles} answering={answering} />}
          />
        ) : (
          <View className="flex-1 items-center justify-center gap-4" aria-live="polite">
            <ProductText tone="secondary">
              {t(history.hasFailed ? "skinStudio.historyLoadFailed" : "skinStudio.historyLoading")}
            </ProductText>
            {history.hasFailed && (
              <Pill icon="refresh-cw" label={t("skinStudio.retryHistory")} onPress={history.retry} />
            )}
          </View>
        )}
      </ChatKeyboardLayout>
      <ConfirmDialog
        visible={leaving.isAsking}
        title={t("skinStudio.exitTitle")}
        message={leaveError || t(submitting ? "skinStudio.submitting" : "skinStudio.exitMessage")}
        confirmLabel={t(
          stopPending ? "skinStudio.stopping" : leaveError ? "skinStudio.leaveAnyway" : "skinStudio.stopAndLeave",
        )}
        cancelLabel={t("skinStudio.stayHere")}
        confirmDisabled={stopPending || submitting}
        cancelDisabled={stopPending}
        onCancel={() => {
          setLeaveError("");
          leaving.stay();
        }}
        onConfirm={() => void stopAndLeave()}
      />
      <AppFeedback
        visible={errorText !== "" || isHistoryLost}
        message={errorText || t("skinStudio.historyLoadFailed")}
        actions={
          errorText
            ? undefined
            : [{ key: "retry", label: t("skinStudio.retryHistory"), emphasis: "primary", onPress: history.retry }]
        }
        onDismiss={() => (errorText ? setErrorText("") : history.dismiss())}
      />
    </ProductPage>
  );
}

type Answering = {
  drafts: Record<string, QuestionDraft>;
  change: (id: string, draft: QuestionDraft) => void;
  submit: (id: string, answers: SkinAnswer[]) => Promise<void>;
  canSubmit: boolean;
};

type RowProps = { group: SkinMessageGroup; titles: Record<string, string>; answering: Answering };

function Row({ group, titles, answering }: RowProps) {
  const { t } = useTranslation();
  const { role, text, images, previews, question, interruptions, endStatus } = group;
  const isOwn = role === "user";
  return (
    <View className="mb-6 gap-3">
      {interruptions ? (
        <SkinInterruptedAttempts messages={interruptions} />
      ) : (
        <View
          className={isOwn ? "max-w-[82%] gap-2 self-end rounded-2xl bg-ostrel-accent-soft px-3.5 py-2.5" : "gap-3"}
        >
          {isOwn ? (
            text !== "" && <MessageMarkdown trimTrailingParagraphSpacing text={text} />
          ) : (
            <SkinAssistantTimeline message={group} titles={titles} />
          )}
          {images.map((image, index) => (
            <SkinMessageImage key={image.media?.mediaRef ?? index} image={image} />
          ))}
          {question && <Question group={question} answering={answering} />}
          {previews
            .filter(({ eventId }) => !eventId)
            .map((preview) => {
              const id = previewPageId(preview);
              return <SkinMessagePreview key={id} preview={preview} title={titles[id] ?? t("skinStudio.preview")} />;
            })}
        </View>
      )}
      {endStatus && (
        <View className="flex-row items-center gap-3" aria-live="polite">
          <View className="h-px flex-1 bg-ostrel-border" />
          <ProductText role="caption" tone="muted">
            {t(`skinStudio.runStatus.${endStatus}`)}
          </ProductText>
          <View className="h-px flex-1 bg-ostrel-border" />
        </View>
      )}
    </View>
  );
}

function Question({ group, answering }: { group: SkinQuestionGroup; answering: Answering }) {
  const { drafts, change, submit, canSubmit } = answering;
  const draft = group.answers ? startAnswers(group) : (drafts[group.id] ?? startAnswers(group));
  return (
    <SkinQuestionCard
      key={`${group.id}:${group.answers ? "answered" : "pending"}`}
      group={group}
      draft={draft}
      onChange={(next) => change(group.id, next)}
      onSubmit={(answers) => submit(group.id, answers)}
      canSubmit={canSubmit}
    />
  );
}

function HeaderLink({ label, disabled, onPress }: { label: string; disabled?: boolean; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      className="min-h-11 justify-center px-2 active:opacity-65"
      style={disabled && { opacity: 0.5 }}
    >
      <ProductText role="label" tone="accent">
        {label}
      </ProductText>
    </Pressable>
  );
}

type PillProps = { icon: string; label: string; disabled?: boolean; onPress: () => void };

function Pill({ icon, label, disabled, onPress }: PillProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-2 rounded-full border border-ostrel-border bg-ostrel-surface-raised px-4 active:opacity-65"
      style={disabled && { opacity: 0.5 }}
    >
      <PresentationIcon name={icon} size={16} color={colors.accent} />
      <ProductText role="label">{label}</ProductText>
    </Pressable>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

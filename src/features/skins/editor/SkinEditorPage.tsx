import { Stack, useFocusEffect, useRouter } from "expo-router";
import { useCallback, useEffect, useMemo, useRef, useState, useSyncExternalStore } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { messageListContentStyle } from "@/conversation/messages";
import { useMessageWindow } from "@/conversation/phone/useMessageWindow";
import { MessageViewport, type ViewportActions } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { useParameter } from "@/core/navigation/useParameter";
import { useAppStore } from "@/session/store";
import { skinSystemRuntime } from "@/skins/builds/compileSkin";
import { retainSkinConversation } from "@/skins/designer/conversations";
import { useSkinEditors } from "@/skins/designer/editorStore";
import { editorPageState } from "@/skins/designer/pageState";
import { maintainSkinEditor } from "@/skins/designer/skinEditors";
import { groupSkinMessages, type SkinMessageGroup } from "@/skins/designer/timeline";
import { previewScenes, skinPreviewPages } from "@/skins/previews/scenes";
import { noConnection } from "@/skins/studio/StudioConnection";
import { useSkinStore, type SkinRecord } from "@/skins/workspace/state";
import { refreshSkins } from "@/skins/workspace/workspace";
import { PresentationScope } from "@/slots/seam";
import { AppFeedback } from "@/ui/feedback";
import { ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";
import { SkinStudioAccess } from "../SkinStudioAccess";
import { useSkinPreviewEnvironment } from "../useSkinPreviewEnvironment";
import { DesignerControls } from "./DesignerControls";
import { Pill } from "./Pill";
import { SkinMessageRow } from "./SkinMessageRow";
import type { QuestionDraft } from "./SkinQuestionCard";
import { useDesignRequests } from "./useDesignRequests";

/** Where the user designs a skin in conversation. It always shows the built-in look: no skin can break its own editor. */
export function SkinEditorPage() {
  const skinId = useParameter("skinId");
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

/** The talk with the designer, kept current while the page is in front. */
function useConversation(skinId: string, isThere: boolean) {
  const [hasFailed, setFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const conversation = useSkinStore((state) => state.conversations[skinId]);
  // It comes by itself, too, once the server can be reached again.
  useEffect(() => setFailed(false), [conversation]);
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
  return { conversation, hasFailed, dismiss: () => setFailed(false), retry: () => setAttempt((count) => count + 1) };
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
  const { conversation, ...history } = useConversation(skinId, skin !== undefined);
  const { editor, phase } = useSkinEditor(skin, skinId);
  const viewport = useRef<ViewportActions>(null);
  const requests = useDesignRequests(skinId, userId, () => viewport.current?.follow());
  const { submitting, preparingSince, stopPending, stoppedRunId, errorText, setErrorText } = requests;
  const [leaveError, setLeaveError] = useState("");
  const [drafts, setDrafts] = useState<Record<string, QuestionDraft>>({});

  const link = editor && {
    ...editor,
    isConnected: phase === "connected",
    isConnecting: editor.connecting !== undefined,
    canActivate: editor.activate !== undefined,
  };
  const page = editorPageState(conversation, requests.run, link, { submitting, stopPending, stoppedRunId });
  const { canInteract, runId } = page;
  const isSameUser = useAppStore((state) => state.userId === userId);
  const isGone = isLoaded && !skin;
  // What hasn't left the device yet is no reason to stay: it waits in the composer.
  const isAtWork = !isGone && ((page.isOwnRun && preparingSince === 0) || stopPending);
  const leaving = useLeaveGuard(isAtWork && isSameUser);
  const canEdit = page.canEdit && !leaving.isAsking;

  const groups = useMemo(() => groupSkinMessages(page.items), [page.items]);
  const scopeKey = `skin:${userId}:${skinId}`;
  const { viewport: window } = useMessageWindow({ data: groups, scopeKey, itemKey });
  const titles = useMemo(
    () => Object.fromEntries(skinPreviewPages(previewScenes).map(({ id, title }) => [id, title])),
    [],
  );
  const hasHistory = conversation?.loaded ?? false;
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
            onPress={() => router.navigate({ pathname: "/skins/[skinId]/preview", params: { skinId } })}
          />
        )
      }
    />
  );
  if (isGone) {
    return (
      <ProductPage>
        {header}
        <ProductText tone="secondary" className="p-8 text-center">
          {t("skinStudio.unavailable")}
        </ProductText>
      </ProductPage>
    );
  }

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
      <ChatKeyboardLayout
        style={styles.fill}
        composer={
          <DesignerControls
            skinId={skinId}
            userId={userId}
            skin={skin}
            draftKey={scopeKey}
            page={page}
            requests={requests}
            editor={editor}
            canEdit={canEdit}
          />
        }
      >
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
            renderItem={({ item }) => <SkinMessageRow group={item} titles={titles} answering={answering} />}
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

const styles = StyleSheet.create({ fill: { flex: 1 } });

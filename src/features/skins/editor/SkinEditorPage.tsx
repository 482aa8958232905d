/*
 * Puts the skin editor together: header, conversation, controls, leave dialog and error feedback.
 * `SkinEditorContent` retains the conversation while the page has focus, keeps the skin linked to
 * its editor while it is mounted, and passes both with the request state to `editorPageState`. The
 * resulting `page` drives nearly everything below it. Leaving is guarded while the designer works,
 * and the dialog stops the run before it lets the user go.
 */
import { Stack, useFocusEffect, useRouter } from "expo-router";
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from "react";
import { Pressable, StyleSheet } from "react-native";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { MenuBackdrop } from "@/conversation/menus";
import type { ViewportActions } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { useParameter } from "@/core/navigation/useParameter";
import { useAppStore } from "@/session/store";
import { skinSystemRuntime } from "@/skins/builds/compileSkin";
import { retainSkinConversation } from "@/skins/designer/conversations";
import { useSkinEditors, type SkinEditor } from "@/skins/designer/editorStore";
import { editorPageState } from "@/skins/designer/pageState";
import { maintainSkinEditor } from "@/skins/designer/skinEditors";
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
import { DesignerTalk } from "./DesignerTalk";
import { useDesignRequests } from "./useDesignRequests";

/**
 * Where the user designs a skin by talking with the designer. The page always uses the built-in look, so that a broken
 * skin can't make its own editor unusable.
 */
export function SkinEditorPage() {
  const skinId = useParameter("skinId");
  const userId = useAppStore((state) => state.userId) ?? "";
  // The key holds user and skin, so a change of either mounts the content afresh and no draft,
  // error or pending request carries over.
  return (
    <SkinStudioAccess>
      <PresentationScope pageKind="chat" runtime={skinSystemRuntime} systemBars={false}>
        <SkinEditorContent key={`${userId} ${skinId}`} skinId={skinId} userId={userId} />
      </PresentationScope>
    </SkinStudioAccess>
  );
}

/** The conversation with the designer. It is kept up to date while the page is in front. */
function useConversation(skinId: string, isThere: boolean) {
  const [hasFailed, setFailed] = useState(false);
  // Only serves as a dependency: raising it gives the focus effect a new callback, which releases
  // the conversation and retains it again.
  const [attempt, setAttempt] = useState(0);
  const conversation = useSkinStore((state) => state.conversations[skinId]);
  // The conversation may also arrive without a retry, once the server can be reached again.
  useEffect(() => setFailed(false), [conversation]);
  useFocusEffect(
    useCallback(() => {
      // Keeps a load that fails after the page lost focus from setting an error for an effect that
      // is already over.
      let isInFront = true;
      // A failed refresh of the skin list is ignored here, since only a failed conversation has a
      // message and a retry.
      refreshSkins().catch(() => undefined);
      setFailed(false);
      // Each retain is paired with the release in the cleanup, on blur, on unmount and before
      // every retry.
      const { promise, release } = retainSkinConversation(skinId);
      promise.catch(() => isInFront && setFailed(true));
      return () => {
        isInFront = false;
        release();
      };
      // eslint-disable-next-line react-hooks/exhaustive-deps -- another attempt asks again, and so does a skin that comes back
    }, [skinId, isThere, attempt]),
  );
  return {
    conversation,
    isLoaded: conversation?.loaded ?? false,
    hasFailed,
    // Hides the failure without asking again.
    dismiss: () => setFailed(false),
    retry: () => setAttempt((count) => count + 1),
  };
}

/** Keeps the skin linked with the designer for as long as the page is open. */
function useSkinEditor(skin: SkinRecord | undefined, skinId: string) {
  const environment = useSkinPreviewEnvironment(skinId);
  // Lets the link below read the newest environment without being torn down whenever the
  // environment or the skin record changes.
  const latest = useRef({ environment, skin });
  // Runs after every render, and has to stand before the next effect: effects run in order, so the
  // ref is already current when the link is made.
  useEffect(() => {
    latest.current = { environment, skin };
  });
  const isThere = skin !== undefined;
  // Depends on whether the skin exists, not on the record itself, so edits to the skin don't break
  // the link. What `maintainSkinEditor` returns serves as the cleanup.
  useEffect(() => {
    const { skin } = latest.current;
    return isThere && skin ? maintainSkinEditor(skin, () => latest.current.environment) : undefined;
  }, [isThere, skinId]);
  // The value isn't used. The subscription renders the page again on each revision, even when the
  // lookup below would return the same object.
  useSkinEditors((state) => state.revision);
  const editor = useSkinEditors((state) => state.editors[skinId]);
  // Without an editor there is nothing to subscribe to, and the constant `noConnection` serves as
  // a snapshot that stays equal between renders.
  const { phase } = useSyncExternalStore(
    editor?.connection.subscribe ?? (() => () => undefined),
    editor?.connection.getSnapshot ?? (() => noConnection),
  );
  return { editor, phase };
}

function SkinEditorContent({ skinId, userId }: { skinId: string; userId: string }) {
  const { t } = useTranslation();
  const goBack = useGoBack("/skins");
  const skin = useSkinStore(({ workspace }) => workspace.skins.find(({ id }) => id === skinId));
  const isLoaded = useSkinStore((state) => state.loaded);
  const history = useConversation(skinId, skin !== undefined);
  const { editor, phase } = useSkinEditor(skin, skinId);
  const viewport = useRef<ViewportActions>(null);
  const [isMenuOpen, setMenuOpen] = useState(false);
  // The ref is read only when the callback runs, because the list fills it later and it stays null
  // while no messages are shown.
  const requests = useDesignRequests(skinId, userId, () => viewport.current?.follow());
  const { submitting, preparingSince, stopPending, stoppedRunId, errorText, setErrorText } = requests;

  // Reduces the editor's connection phase and optional members to plain flags for
  // `editorPageState`. Undefined until there is an editor.
  const link = editor && {
    ...editor,
    isConnected: phase === "connected",
    isConnecting: editor.connecting !== undefined,
    canActivate: editor.activate !== undefined,
  };
  const page = editorPageState(history.conversation, requests.run, link, { submitting, stopPending, stoppedRunId });
  // Compares with the user this content was mounted for. After a sign-out or a change of user the
  // guard below lets go, so that it can't hold up the navigation that follows.
  const isSameUser = useAppStore((state) => state.userId === userId);
  // Waits for the skins to load, since a skin that hasn't arrived yet looks the same as a deleted
  // one.
  const isGone = isLoaded && !skin;
  // A request that hasn't left the device doesn't stop the user from leaving: its text stays in the composer.
  const isAtWork = !isGone && ((page.isOwnRun && preparingSince === 0) || stopPending);
  const leaving = useLeaveGuard(isAtWork && isSameUser);
  // The designer has finished while the app was asking whether to leave. Closes the question, so that the user can see
  // the result.
  if (leaving.isAsking && !isAtWork) leaving.stay();
  // Serves both as the composer's draft key and as the list's position key. It contains the user,
  // so accounts on the same device don't share drafts.
  const scopeKey = `skin:${userId}:${skinId}`;

  // An obstacle replaces the skin's name, but not before the skins are loaded or this one is
  // known. Until then the general title shows.
  const title = page.obstacle && (isLoaded || skin) ? t(page.obstacle) : (skin?.name ?? t("skinStudio.editorTitle"));
  const header = <EditorHeader title={title} onBack={goBack} skin={skin} editor={editor} />;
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
  // The back gesture is switched off under the same condition that guards leaving. The feedback
  // shows a request error ahead of a history error, and reports history only once it was loaded,
  // because `DesignerTalk` itself shows the failure of a conversation that is still empty.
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
            canEdit={page.canEdit && !leaving.isAsking}
            isMenuOpen={isMenuOpen}
            setMenuOpen={setMenuOpen}
          />
        }
      >
        <DesignerTalk
          scopeKey={scopeKey}
          items={page.items}
          history={history}
          viewport={viewport}
          onAnswer={requests.answer}
          canAnswer={page.canInteract && !submitting && !stopPending}
        />
        {isMenuOpen && <MenuBackdrop label={t("chat.closeAttachmentMenu")} onPress={() => setMenuOpen(false)} />}
      </ChatKeyboardLayout>
      <LeaveDialog leaving={leaving} requests={requests} runId={page.runId} goBack={goBack} />
      <AppFeedback
        visible={errorText !== "" || (history.isLoaded && history.hasFailed)}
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

type EditorHeaderProps = { title: string; onBack: () => void; skin?: SkinRecord; editor?: SkinEditor };

function EditorHeader({ title, onBack, skin, editor }: EditorHeaderProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const preview = () => skin && router.navigate({ pathname: "/skins/[skinId]/preview", params: { skinId: skin.id } });
  // An editor that is ready keeps its preview link despite a connection error. Otherwise the link
  // changes into a retry.
  const hasTrouble = Boolean(editor?.connectionError) && !editor?.ready;
  return (
    <ProductHeader
      title={title}
      onBack={onBack}
      right={
        hasTrouble ? (
          <HeaderLink label={t("skinStudio.retryPreparation")} onPress={() => editor?.retry?.()} />
        ) : (
          <HeaderLink label={t("skinStudio.preview")} disabled={!skin} onPress={preview} />
        )
      }
    />
  );
}

type LeaveDialogProps = {
  leaving: ReturnType<typeof useLeaveGuard>;
  requests: ReturnType<typeof useDesignRequests>;
  runId: string;
  goBack: () => void;
};

/** Asks before the user leaves, because leaving stops the designer. */
function LeaveDialog({ leaving, requests, runId, goBack }: LeaveDialogProps) {
  const { t } = useTranslation();
  const { submitting, stopPending } = requests;
  // Also remembers that a stop has failed, which changes what the confirm button does next.
  const [error, setError] = useState("");
  // The question can also disappear unanswered. Its error must not show the next time.
  if (error && !leaving.isAsking) setError("");

  async function stopAndLeave(): Promise<void> {
    // The same condition disables the button, but a press may arrive before that is rendered.
    if (stopPending || submitting) return;
    // If stopping has already failed once, the user may leave anyway: an unreachable server must not hold them here.
    if (error) return leaving.leave(goBack);
    try {
      // Leaving waits for the stop to succeed. If it fails, the dialog stays open with the error,
      // and the next press leaves without stopping.
      await requests.stop(runId);
      leaving.leave(goBack);
    } catch {
      setError(t("skinStudio.stopFailed"));
    }
  }

  // A pending stop decides the label before an earlier error does. While a request is being
  // submitted the user can still choose to stay, but not while a stop is pending.
  return (
    <ConfirmDialog
      visible={leaving.isAsking}
      title={t("skinStudio.exitTitle")}
      message={error || t(submitting ? "skinStudio.submitting" : "skinStudio.exitMessage")}
      confirmLabel={t(
        stopPending ? "skinStudio.stopping" : error ? "skinStudio.leaveAnyway" : "skinStudio.stopAndLeave",
      )}
      cancelLabel={t("skinStudio.stayHere")}
      confirmDisabled={stopPending || submitting}
      cancelDisabled={stopPending}
      onCancel={leaving.stay}
      onConfirm={() => void stopAndLeave()}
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

/**
 * Lets the keyboard layout take all the height that the header leaves.
 */
const styles = StyleSheet.create({ fill: { flex: 1 } });

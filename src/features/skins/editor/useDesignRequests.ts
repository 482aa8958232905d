import { useRef, useState } from "react";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionRPCErrorReason, hadNoAnswer } from "@/core/rpc/failureTexts";
import { refuseForbiddenContent } from "@/core/rpc/moderation";
import { withDeadline } from "@/core/shared/deadline";
import { createRequestIds } from "@/core/shared/requestIds";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { systemClock } from "@/platform/clock";
import { fromBase64, toBase64 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import type { SkinAnswer, SkinConversationItem } from "@/skins/designer/conversation.types";
import { refreshSkinConversation } from "@/skins/designer/conversations";
import { showEditors, useSkinEditors, type SkinEditor } from "@/skins/designer/editorStore";
import { preparedVersions, restoreFinished } from "@/skins/designer/editorWork";
import type { OptimisticRun } from "@/skins/designer/pageState";
import { useSkinStore } from "@/skins/workspace/state";

/** Shorter than for other calls, because the user is waiting for the designer to stop. */
const STOP_PATIENCE_MS = 8_000;

const isLinked = ({ ready, connection }: SkinEditor) => ready && connection.getSnapshot().phase === "connected";
const editorOf = (skinId: string) => useSkinEditors.getState().editors[skinId];

/** Waits until this device is connected as the designer's workspace. Requests may only be sent after that. */
async function linkedEditor(skinId: string, userId: string): Promise<SkinEditor> {
  const editor = editorOf(skinId);
  if (!editor) throw new Error("UI_CONNECTION");
  if (!isLinked(editor)) await editor.activate?.();
  const isOwn = editorOf(skinId) === editor && useAppStore.getState().userId === userId;
  if (!isLinked(editor) || !isOwn) throw new Error("UI_CANCELLED");
  return editor;
}

/**
 * Handles failures of the connection to the designer: the page's title shows them, and a lost connection is renewed.
 * Returns false for any other failure.
 */
function mendLink(skinId: string, failure: unknown): boolean {
  const editor = editorOf(skinId);
  const reason = companionRPCErrorReason(failure);
  const isTaken = reason === "skinStudio.connectionChanged";
  if (!editor || (!isTaken && reason !== "skinStudio.environmentUnavailable")) return false;
  Object.assign(editor, { ready: false, connectionError: isTaken ? "occupied" : "" });
  if (!isTaken) {
    // The server has lost a link that still looks alive from here: only a new one helps.
    editor.connection.disconnect();
    editor.retry?.();
  }
  showEditors();
  return true;
}

async function readImage(draft: ChatAttachmentDraft) {
  const { mimeType, content } = draft.upload ?? draft;
  return { mimeType, data: content || toBase64(await files.readBytes(draft.uri)) };
}

/**
 * Sends the user's requests to the designer, one at a time. A repeated request keeps its id, so that the server carries
 * it out only once.
 */
export function useDesignRequests(skinId: string, userId: string, follow: () => void) {
  const [ids] = useState(() => ({ send: createRequestIds(), answer: createRequestIds(), resume: createRequestIds() }));
  const [submitting, setSubmitting] = useState(false);
  const [preparingSince, setPreparingSince] = useState(0);
  const [stopPending, setStopPending] = useState(false);
  const [stoppedRunId, setStoppedRunId] = useState<string>();
  const [run, setRun] = useState<OptimisticRun>();
  const [errorText, setErrorText] = useState("");
  const isSubmitting = useRef(false);

  const refresh = () => refreshSkinConversation(skinId).catch(() => setErrorText(t("skinStudio.refreshFailed")));

  function begun(runId: string, more: Partial<OptimisticRun> = {}): void {
    setRun({ skinId, userId, runId, ...more });
    setErrorText("");
    void refresh();
  }

  async function alone<Outcome>(work: () => Promise<Outcome>): Promise<Outcome> {
    if (isSubmitting.current) throw new Error("UI_BUSY");
    isSubmitting.current = true;
    setSubmitting(true);
    try {
      return await work();
    } finally {
      isSubmitting.current = false;
      setSubmitting(false);
    }
  }

  async function prepare(): Promise<SkinEditor> {
    setPreparingSince(systemClock.now());
    try {
      return await linkedEditor(skinId, userId);
    } finally {
      setPreparingSince(0);
    }
  }

  /** Runs a request and returns whether it succeeded. Failures that the title doesn't show are shown in a toast. */
  async function told(work: () => Promise<void>): Promise<boolean> {
    if (isSubmitting.current) return false;
    try {
      await alone(work);
      return true;
    } catch (failure) {
      const isInTitle = mendLink(skinId, failure) || Boolean(editorOf(skinId)?.connectionError);
      const fallback = hadNoAnswer(failure) ? "errors.local.serverUnavailable" : "skinStudio.failed";
      if (!isInTitle) setErrorText(companionRPCErrorMessage(failure, fallback));
      return false;
    }
  }

  return {
    submitting,
    /** The time since which a request has been waiting for the connection to the designer; 0 if none is waiting. */
    preparingSince,
    stopPending,
    stoppedRunId,
    run: run?.skinId === skinId && run.userId === userId ? run : undefined,
    errorText,
    setErrorText,
    send: (text: string, attachments: ChatAttachmentDraft[]) =>
      told(async () => {
        refuseForbiddenContent(text);
        const editor = await prepare();
        const images = await Promise.all(attachments.map(readImage));
        const requestId = ids.send.idFor([skinId, userId, text, images]);
        editor.runId = requestId;
        follow();
        const { pairingToken } = editor;
        const contents = images.map(({ mimeType, data }) => ({ mimeType, content: fromBase64(data) }));
        await serverClient().sendSkinMessage({ skinId, requestId, text, pairingToken, images: contents });
        ids.send.succeeded();
        if (useAppStore.getState().userId === userId) rememberEnvironment(skinId);
        const input: SkinConversationItem = {
          id: requestId,
          runId: requestId,
          role: "user",
          text,
          status: "queued",
          events: [],
          images,
          previews: [],
        };
        begun(requestId, { input });
      }),
    resume: (previousRequestId: string) =>
      told(async () => {
        const editor = await prepare();
        const requestId = ids.resume.idFor([skinId, userId, previousRequestId]);
        editor.runId = requestId;
        follow();
        const { pairingToken } = editor;
        await serverClient().continueSkinAgent({ skinId, requestId, previousRequestId, pairingToken });
        ids.resume.succeeded();
        begun(requestId);
      }),
    /** Rejects with the failure that the question's card shows. */
    async answer(questionId: string, answers: SkinAnswer[]): Promise<void> {
      refuseForbiddenContent(...answers.map(({ other }) => other));
      try {
        await alone(async () => {
          const editor = await prepare();
          follow();
          const given = answers.map(({ questionId: id, optionIds, other }) => [id, { selectedIds: optionIds, other }]);
          const answersJson = JSON.stringify(Object.fromEntries(given));
          const requestId = ids.answer.idFor([skinId, userId, questionId, answersJson]);
          editor.runId = requestId;
          const { pairingToken } = editor;
          await serverClient().answerSkinQuestions({ skinId, questionId, requestId, pairingToken, answersJson });
          ids.answer.succeeded();
          begun(requestId, { question: { id: questionId, answers } });
        });
      } catch (failure) {
        if (!mendLink(skinId, failure)) throw failure;
      }
    },
    /** Rejects when the server didn't stop the run. */
    async stop(runId: string): Promise<void> {
      setStopPending(true);
      try {
        await serverClient().stopSkinAgent({ skinId }, { timeoutMs: STOP_PATIENCE_MS });
        const editor = editorOf(skinId);
        const restored = () => (editor ? restoreFinished(editor) : Promise.resolve());
        // If restoring fails, the skin stays unfinished, but the designer can continue from there.
        await withDeadline(STOP_PATIENCE_MS, restored).catch(() => undefined);
        setStoppedRunId(runId);
        void refresh();
      } finally {
        setStopPending(false);
      }
    },
  };
}

/**
 * Remembers that the user has sent a request under these versions, so that the page no longer offers to adapt the skin
 * to them.
 */
function rememberEnvironment(skinId: string): void {
  const { presentationVersion, compilerVersion } = preparedVersions();
  const { requestedEnvironments } = useSkinStore.getState();
  const known = requestedEnvironments[skinId] ?? [];
  if (isRequested(known)) return;
  const added = [...known, { presentationVersion, compilerVersion }];
  useSkinStore.setState({ requestedEnvironments: { ...requestedEnvironments, [skinId]: added } });
}

export function isRequested(known: { presentationVersion: string; compilerVersion: string }[] = []): boolean {
  const now = preparedVersions();
  return known.some(
    (one) => one.presentationVersion === now.presentationVersion && one.compilerVersion === now.compilerVersion,
  );
}

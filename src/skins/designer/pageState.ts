import type { SkinAnswer, SkinConversation, SkinConversationItem } from "./conversation.types";
import type { SkinEditor } from "./editorStore";
import { hasEndedBadly } from "./timeline";

/** A run that this page has started and the history doesn't show yet. */
export type OptimisticRun = {
  skinId: string;
  userId: string;
  runId: string;
  input?: SkinConversationItem;
  question?: { id: string; answers: SkinAnswer[] };
};

type PageFlags = {
  submitting: boolean;
  stopPending: boolean;
  stoppedRunId?: string;
};

type Editor = Pick<SkinEditor, "ready" | "everReady" | "activated" | "connectionError" | "pairingToken"> & {
  isConnected: boolean;
  isConnecting: boolean;
  canActivate: boolean;
};

/** Everything that the editor page shows follows from the conversation, the run just begun, the link, and a few flags. */
export function editorPageState(
  conversation: SkinConversation | undefined,
  optimistic: OptimisticRun | undefined,
  editor: Editor | undefined,
  { submitting, stopPending, stoppedRunId }: PageFlags,
) {
  const stored = conversation?.items ?? [];
  const input = optimistic?.input;
  const isKnown = ({ runId, role }: SkinConversationItem) =>
    runId === optimistic?.runId && (input === undefined || role === "user");
  const isPending = optimistic !== undefined && !stored.some(isKnown);
  const isOwn = ({ runId }: SkinConversationItem) => runId === optimistic?.runId;
  const placed =
    isPending && input ? [...stored.filter((item) => !isOwn(item)), input, ...stored.filter(isOwn)] : [...stored];
  const items = placed.map((item) => {
    const { question } = item;
    const given = optimistic?.question;
    if (!question || question.answers || question.id !== given?.id) return item;
    return { ...item, question: { ...question, answers: given.answers } };
  });

  const last = items.at(-1);
  const runId = (isPending ? optimistic.runId : last?.runId) ?? "";
  const waiting = items.some(({ question }) => question && !question.answers);
  const isRunOpen = (conversation?.running ?? false) || isPending;
  const running = submitting || (isRunOpen && stoppedRunId !== runId);
  const ready = editor !== undefined && editor.ready && editor.isConnected;
  const idle =
    editor !== undefined &&
    editor.canActivate &&
    !editor.activated &&
    !editor.everReady &&
    !editor.isConnecting &&
    !editor.connectionError;
  const canInteract = ready || idle;
  const isLinked = Boolean(editor?.pairingToken) && editor?.connectionError !== "occupied";
  return {
    items,
    runId,
    waiting,
    running,
    /** The run needs this device's link. A run that another device has started goes on without this one. */
    isOwnRun: running && isLinked,
    ready,
    canInteract,
    canEdit: canInteract && !running && !stopPending && !waiting,
    canContinue: !running && !waiting && last !== undefined && hasEndedBadly(last),
    /** Why the user can't write, as the key of the title that says so. */
    obstacle: canInteract
      ? ""
      : editor?.connectionError
        ? `skinStudio.connectionErrors.${editor.connectionError}`
        : editor?.everReady
          ? "skinStudio.reconnecting"
          : "skinStudio.preparing",
  };
}

import { Code, ConnectError } from "@connectrpc/connect";
import { ensureCompanionRevision } from "@/data/sync/pullSync";
import { systemClock } from "@/platform/clock";
import { t } from "../i18n";
import { companionRPCErrorMessage } from "../rpc/failureTexts";
import { clearChatResumeSnapshot } from "../storage/chatResume";
import { reportAuthFailure } from "./authFailure";
import { currentSession } from "./guard";
import { requireSession } from "./lifecycle";
import { save } from "./saving";
import { session, setSession, type SessionState } from "./state";

const PROMPT_DEADLINE_MS = 15_000;

export function enableMinorMode(password: string): Promise<boolean> {
  return save({
    operation: "minorMode",
    refused: false,
    failure: switchFailureText,
    async run({ client, accessToken, guard }) {
      const answer = await client.enableMinorMode({ password });
      const beingId = answer.being?.beingId.trim();
      if (!answer.ok || !beingId) throw new Error("minor_mode_being_missing");
      if (answer.requiredRevision > 0n) await ensureCompanionRevision(accessToken, answer.requiredRevision);
      requireSession(guard);
      await clearChatResumeSnapshot().catch(() => undefined);
      requireSession(guard);
      const change = { minorModeEnabled: true, minorModePromptPending: false, minorModePasswordConfigured: true };
      setSession({ ...leaveChat(change), activeBeingId: beingId, minorModeLoginPromptPending: false });
      return true;
    },
  });
}

export function disableMinorMode(password: string): Promise<boolean> {
  return save({
    operation: "minorMode",
    refused: false,
    failure: switchFailureText,
    async run({ client, accessToken, guard }) {
      const answer = await client.disableMinorMode({ password });
      if (!answer.ok) throw new Error("minor_mode_disable_failed");
      if (answer.requiredRevision > 0n) await ensureCompanionRevision(accessToken, answer.requiredRevision);
      requireSession(guard);
      await clearChatResumeSnapshot().catch(() => undefined);
      requireSession(guard);
      setSession(leaveChat({ minorModeEnabled: false }));
      return true;
    },
  });
}

function leaveChat(profileChange: Partial<NonNullable<SessionState["me"]>>): Partial<SessionState> {
  const { me } = session();
  return {
    me: me && { ...me, ...profileChange },
    activeBeingId: null,
    activeChatId: null,
    creatingChat: false,
    creatingChatRequestId: null,
  };
}

function switchFailureText(failure: unknown): string {
  return reportAuthFailure(failure, companionRPCErrorMessage(failure, "errors.operations.switchMinorModeFailed"));
}

export const clearMinorModeError = () => setSession({ minorModeError: "" });

/** The user declines minor mode. The answer and its arrival on this device together get 15 seconds. */
export async function dismissMinorModePrompt(): Promise<boolean> {
  const { accessToken, minorModeSubmitting, me } = session();
  if (!accessToken || minorModeSubmitting) return false;
  if (!me?.minorModePromptPending) {
    // The question after a sign-in is this device's own; the server doesn't wait for its answer.
    setSession({ minorModeLoginPromptPending: false, minorModeError: "" });
    return true;
  }
  const started = currentSession();
  const startedAt = systemClock.now();
  const log = (event: string, details = {}) =>
    console.info(`[MinorModePrompt] ${event}`, { ...details, durationMs: systemClock.now() - startedAt });
  let phase = "save";
  log("save-start");
  const saved = await save({
    operation: "minorMode",
    refused: false,
    failure(cause) {
      const code = cause instanceof ConnectError ? cause.code : undefined;
      log("save-failed", { phase, code });
      // The sync may have brought the answer although the call's own answer was lost.
      if (isPromptAnswered()) return "";
      if (code === Code.DeadlineExceeded) return t("onboarding.minorMode.saveTimedOut");
      return companionRPCErrorMessage(cause, "onboarding.minorMode.saveFailed");
    },
    async run({ client, guard }) {
      await withinDeadline(async (signal) => {
        const answer = await client.dismissMinorModePrompt({}, { signal, timeoutMs: PROMPT_DEADLINE_MS });
        requireSession(guard);
        if (signal.aborted) return;
        phase = "sync";
        log("saved");
        await ensureCompanionRevision(accessToken, answer.requiredRevision);
      });
      requireSession(guard);
      const current = session().me;
      setSession({ me: current && { ...current, minorModePromptPending: false } });
      return true;
    },
  });
  log("save-ended", { phase });
  return saved || (started.holds() && isPromptAnswered());
}

function isPromptAnswered(): boolean {
  const { me } = session();
  return me !== null && !me.minorModePromptPending;
}

async function withinDeadline(job: (signal: AbortSignal) => Promise<void>): Promise<void> {
  const abort = new AbortController();
  let timer;
  const deadline = new Promise<never>((_, reject) => {
    timer = systemClock.setTimeout(() => {
      reject(new ConnectError("minor_mode_choice_timeout", Code.DeadlineExceeded));
      abort.abort();
    }, PROMPT_DEADLINE_MS);
  });
  try {
    await Promise.race([job(abort.signal), deadline]);
  } finally {
    systemClock.clearTimeout(timer!);
  }
}

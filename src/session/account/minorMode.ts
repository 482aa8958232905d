import { Code, ConnectError } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { sendOrFind } from "@/core/rpc/once";
import { currentSession, requireSession } from "@/core/sessionGuard";
import { withDeadline } from "@/core/shared/deadline";
import { clearChatResumeSnapshot } from "@/data/chatResume";
import { readLocalUserProfile, type LocalUserProfile } from "@/data/projections/userProfile";
import { systemClock } from "@/platform/clock";
import { catchUp, reachRevision, save, type Tell } from "../server/saving";
import { reportAuthFailure } from "../signIn/authFailure";
import { session, setSession } from "../state";

const PROMPT_DEADLINE_MS = 15_000;

/** `tell` receives the failures that the form shows itself, such as a wrong password. */
export function enableMinorMode(password: string, tell: Tell): Promise<boolean> {
  return switchMinorMode(true, tell, async (client) => {
    const { ok, being, requiredRevision } = await client.enableMinorMode({ password });
    const beingId = being?.beingId.trim();
    if (!ok || !beingId) throw new Error("minor_mode_being_missing");
    const profile = { minorModeEnabled: true, minorModePromptPending: false, minorModePasswordConfigured: true };
    return { requiredRevision, profile, beingId };
  });
}

export function disableMinorMode(password: string, tell: Tell): Promise<boolean> {
  return switchMinorMode(false, tell, async (client) => {
    const { ok, requiredRevision } = await client.disableMinorMode({ password });
    if (!ok) throw new Error("minor_mode_disable_failed");
    return { requiredRevision, profile: { minorModeEnabled: false }, beingId: null };
  });
}

interface Switched {
  requiredRevision: bigint;
  profile: Partial<LocalUserProfile>;
  /** The being that is active from now on; null for none. */
  beingId: string | null;
}

/** Turning minor mode on or off leaves the open chat and forgets the place to resume: both belong to the other mode. */
function switchMinorMode(
  on: boolean,
  tell: Tell,
  call: (client: CompanionClient) => Promise<Switched>,
): Promise<boolean> {
  return save({
    flag: "minorModeSubmitting",
    refused: false,
    tell,
    failure: (cause) =>
      reportAuthFailure(cause, companionRPCErrorMessage(cause, "errors.operations.switchMinorModeFailed")),
    async run({ client, guard }) {
      const { requiredRevision, profile, beingId } = await sendOrFind<Switched>(
        () => call(client),
        async () => {
          await catchUp();
          const stored = await readLocalUserProfile();
          return stored?.minorModeEnabled === on ? { requiredRevision: 0n, profile: stored, beingId: null } : undefined;
        },
      );
      await reachRevision(requiredRevision);
      requireSession(guard);
      await clearChatResumeSnapshot().catch(() => undefined);
      requireSession(guard);
      const { me } = session();
      setSession({
        me: me && { ...me, ...profile },
        minorModeLoginPromptPending: false,
        activeBeingId: beingId,
        activeChatId: null,
        creatingChat: false,
        creatingChatRequestId: null,
      });
      return true;
    },
  });
}

/** Called when the user declines minor mode. The call and the sync of its result together get 15 seconds. */
export async function dismissMinorModePrompt(): Promise<boolean> {
  const { minorModeSubmitting, me } = session();
  if (minorModeSubmitting) return false;
  if (!me?.minorModePromptPending) {
    // After a sign-in, only this device asks about minor mode; the server doesn't wait for the answer.
    setSession({ minorModeLoginPromptPending: false });
    return true;
  }
  const started = currentSession();
  const startedAt = systemClock.now();
  const log = (event: string, details = {}) =>
    console.info(`[MinorModePrompt] ${event}`, { ...details, durationMs: systemClock.now() - startedAt });
  let phase = "save";
  log("save-start");
  const saved = await save({
    flag: "minorModeSubmitting",
    refused: false,
    failure(cause) {
      const code = cause instanceof ConnectError ? cause.code : undefined;
      log("save-failed", { phase, code });
      // If only the call's answer got lost, sync may already have brought the change: then nothing has failed.
      if (isPromptAnswered()) return "";
      if (code === Code.DeadlineExceeded) return t("onboarding.minorMode.saveTimedOut");
      return companionRPCErrorMessage(cause, "onboarding.minorMode.saveFailed");
    },
    async run({ client, guard }) {
      const saveAndSync = async (signal: AbortSignal) => {
        const answer = await client.dismissMinorModePrompt({}, { signal, timeoutMs: PROMPT_DEADLINE_MS });
        requireSession(guard);
        if (signal.aborted) return;
        phase = "sync";
        log("saved");
        await reachRevision(answer.requiredRevision);
      };
      const failure = new ConnectError("minor_mode_choice_timeout", Code.DeadlineExceeded);
      await withDeadline(PROMPT_DEADLINE_MS, saveAndSync, { failure });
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

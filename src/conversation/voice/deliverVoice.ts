import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionRPCErrorReason } from "@/core/rpc/failureTexts";
import { protocolErrorMessage } from "@/core/rpc/protocolErrors";
import type { PendingVoice } from "@/data/realtime/pendingVoice";
import type { VoiceKeeper } from "./voiceKeeper";

const codeOf = (failure: unknown) => (failure as { code?: unknown } | undefined)?.code;

/** Whether the server will never accept this recording. */
function isContentRejection(failure: unknown): boolean {
  const reason = companionRPCErrorReason(failure);
  return (
    codeOf(failure) === "APP-CONTENT-001" || reason === "APP-CONTENT-001" || reason === "contentModeration.blocked"
  );
}

export function deliveryFailureText(failure: unknown): string {
  const code = codeOf(failure);
  if (code === "APP-CONTENT-001" || code === "APP-CONTENT-002") {
    return protocolErrorMessage(code, (failure as { categories?: unknown }).categories);
  }
  const isStorage = code === "phone.voiceStorageFailed";
  return companionRPCErrorMessage(failure, isStorage ? "phone.voiceStorageFailed" : "phone.sendFailed");
}

/** Resolves with the answer, or with undefined as soon as the signal is aborted. */
export function unlessAborted<Answer>(
  signal: AbortSignal,
  answer: Promise<Answer> | undefined,
): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    if (signal.aborted) resolve(undefined);
    signal.addEventListener("abort", () => resolve(undefined));
    Promise.resolve(answer).then(resolve, reject);
  });
}

type Delivery = {
  signal: AbortSignal;
  /** Resolves with true once the server has the recording. */
  send: (voice: PendingVoice, signal: AbortSignal) => Promise<boolean>;
  /** Called when the server has the recording, even if the signal has been aborted in the meantime. */
  onArrived: () => unknown;
};

/**
 * Stores a recording and sends it. Returns the text of a failure, if any. The recording is deleted once the server has
 * accepted it or will never accept it.
 */
export async function deliverVoice(
  voice: PendingVoice,
  keeper: VoiceKeeper,
  { signal, send, onArrived }: Delivery,
): Promise<string | undefined> {
  try {
    // Store it first, even if the user has already left the app, so that it can't get lost.
    await keeper.write(voice);
  } catch {
    return t("phone.voiceStorageFailed");
  }
  if (signal.aborted) return undefined;
  const answer = send(voice, signal);
  void answer.then(
    (accepted) => accepted && onArrived(),
    () => undefined,
  );
  try {
    if (await unlessAborted(signal, answer)) keeper.hold(undefined);
    return undefined;
  } catch (failure) {
    if (!isContentRejection(failure)) return deliveryFailureText(failure);
    try {
      await keeper.remove(voice);
      return deliveryFailureText(failure);
    } catch {
      keeper.hold(voice);
      return t("phone.voiceStorageFailed");
    }
  }
}

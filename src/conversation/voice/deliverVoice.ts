import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionRPCErrorReason } from "@/core/rpc/failureTexts";
import { protocolErrorMessage } from "@/core/rpc/protocolErrors";
import type { PendingVoice } from "@/data/realtime/pendingVoice";
import type { VoiceKeeper } from "./voiceKeeper";

const codeOf = (failure: unknown) => (failure as { code?: unknown } | undefined)?.code;

/** The server will never take this recording. */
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

/** Nobody waits for an answer to what was given up: then it is undefined at once. */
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
  /** Gives true once the server has the recording. */
  send: (voice: PendingVoice, signal: AbortSignal) => Promise<boolean>;
  /** Also when nobody waits for the answer any more. */
  onArrived: () => unknown;
};

/** Gives what the user must know. What the server has, or will never take, isn't kept any longer. */
export async function deliverVoice(
  voice: PendingVoice,
  keeper: VoiceKeeper,
  { signal, send, onArrived }: Delivery,
): Promise<string | undefined> {
  try {
    // Before anything else, also when the user has left the app meanwhile.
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

import { eq } from "drizzle-orm";
import { MESSAGE_PATIENCE_MS } from "@/core/shared/deadline";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { messages } from "@/data/database/schema";
import { systemClock } from "@/platform/clock";
import { removeRejectedPendingVoice } from "./pendingVoice";

/** The server refused the recording's content; `code` says why. */
class VoiceRefused extends Error {
  constructor(
    readonly code: string,
    readonly categories: string[] = [],
  ) {
    super(code);
  }
}

const waits = new Map<string, Set<(failure: Error) => void>>();

const storedMessage = (requestId: string) =>
  companionDatabase.db.select({ id: messages.id }).from(messages).where(eq(messages.clientMessageId, requestId));

/** A voice message gets no direct answer: it has arrived once its stored copy is on the device. */
export function waitForChatVoiceReceipt(requestId: string, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(new Error("voice_confirmation_canceled"));
    const release: (() => void)[] = [];
    const settle = (finish: () => void) => {
      release.splice(0).forEach((undo) => undo());
      finish();
    };
    const fail = (failure: Error) => settle(() => reject(failure));

    const registered = waits.get(requestId) ?? new Set();
    waits.set(requestId, registered.add(fail));
    release.push(() => {
      registered.delete(fail);
      if (registered.size === 0) waits.delete(requestId);
    });

    const timer = systemClock.setTimeout(() => fail(new Error("voice_confirmation_timeout")), MESSAGE_PATIENCE_MS);
    release.push(() => systemClock.clearTimeout(timer));

    const onAbort = () => fail(new Error("voice_confirmation_canceled"));
    signal?.addEventListener("abort", onAbort);
    release.push(() => signal?.removeEventListener("abort", onAbort));

    const stop = observeQuery(
      storedMessage(requestId),
      (rows) => {
        if (rows.length > 0) settle(resolve);
      },
      { onError: () => fail(new Error("voice_confirmation_failed")) },
    );
    // The query may have reported the message already, before `stop` was known.
    if (registered.has(fail)) release.push(stop);
    else stop();
  });
}

export async function hasChatVoiceReceipt(requestId: string): Promise<boolean> {
  return (await storedMessage(requestId)).length > 0;
}

/** The server has said that it doesn't have the recording's message. Gives whether anybody waited for it. */
export function endVoiceWait(requestId: string, failure: Error = new VoiceRefused("not_stored")): boolean {
  const waiting = [...(waits.get(requestId) ?? [])];
  for (const fail of waiting) fail(failure);
  return waiting.length > 0;
}

/** Ends the waits for a recording whose content the server refused; other errors leave them waiting. */
export async function rejectChatVoiceReceipt(requestId: string, code: string, categories: string[]): Promise<void> {
  if (code !== "APP-CONTENT-001" && code !== "APP-CONTENT-002") return;
  let refusal = new VoiceRefused(code, categories);
  if (code === "APP-CONTENT-001") {
    await removeRejectedPendingVoice(requestId).catch(() => {
      refusal = new VoiceRefused("phone.voiceStorageFailed");
    });
  }
  endVoiceWait(requestId, refusal);
}

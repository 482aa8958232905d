import { Code, ConnectError } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import type { RoleplayPendingDraft } from "./pending";
import { CALL, type Story } from "./story";

/** Brings the line that the server writes for the user into the composer as it grows, unless they have gone on writing. */
export async function followDraft(story: Story, requestId: string, isCurrent: () => boolean): Promise<void> {
  const { chat, get, set, line } = story;
  const pendingDraft = () => {
    const { pending } = get();
    return isCurrent() && pending?.kind === "draft" && pending.requestId === requestId ? pending : undefined;
  };

  /** Gives what the composer now has of the draft. */
  function write({ prefix, written }: RoleplayPendingDraft, text: string): string | undefined {
    const isUntouched = line.read() === (written ?? prefix);
    if (!text || !isUntouched) return written;
    line.write(text);
    return text;
  }

  function end(pending: RoleplayPendingDraft, text: string, errorKey: string): void {
    write(pending, text || pending.prefix);
    set({ pending: undefined, draftRunning: false, awaitingRetry: false });
    story.tell("error", t(errorKey, { defaultValue: t("roleplay.draftFailed") }));
  }

  let draft;
  try {
    draft = await story.client().getRoleplayDraft({ ...chat, requestId }, CALL);
  } catch (failure) {
    const pending = pendingDraft();
    if (!pending) return;
    if (ConnectError.from(failure).code !== Code.NotFound) throw failure;
    // The request may still be on its way. One that the server knew and has forgotten won't end any more.
    if (pending.accepted) end(pending, "", "roleplay.draftFailed");
    return;
  }
  const pending = pendingDraft();
  if (!pending) return;
  const { status, text, errorKey } = draft;
  if (status === "failed") return end(pending, text, errorKey || "roleplay.draftFailed");
  const written = write(pending, text);
  const isRunning = status === "running";
  set({
    pending: isRunning ? { ...pending, accepted: true, written } : undefined,
    draftRunning: isRunning,
    awaitingRetry: false,
  });
}

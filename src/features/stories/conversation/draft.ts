import { Code, ConnectError } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import type { RoleplayPendingDraft } from "./pending";
import { CALL, type Story } from "./story";

/** The server writes a line for the user. Shows the growing text in the composer, unless the user has changed it. */
export async function followDraft(story: Story, requestId: string, isCurrent: () => boolean): Promise<void> {
  const { chat, get, set, line } = story;
  const pendingDraft = () => {
    const { pending } = get();
    return isCurrent() && pending?.kind === "draft" && pending.requestId === requestId ? pending : undefined;
  };

  /** Returns the part of the draft that the composer now contains. */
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
    // If the server hasn't accepted the request yet, it may still arrive. If it had accepted it, the draft is lost.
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

import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { createSingleFlight } from "@/core/shared/async";
import { storedChat } from "@/data/queries/chats";
import { syncCompanion } from "@/data/sync/pullSync";
import { serverClient } from "@/session/server/connection";

type LegacyChatFillResult =
  | { status: "not_needed" | "accepted" }
  /** `message` is shown to the user. */
  | { status: "failed"; message: string };

/** Whether a chat still lacks its messages. Chats of the earlier website account are first imported without them. */
export const needsLegacyFill = (state: string) => state === "pending" || state === "failed";

const oncePerChat = createSingleFlight();

/** Lets the server import a chat's messages, and syncs them. Rejects only if the sync fails. */
export async function fillLocalLegacyChat(
  chatId: string | null | undefined,
  accessToken: string | null | undefined,
  legacyAccessToken: string | null | undefined,
): Promise<LegacyChatFillResult> {
  const [chat, access, legacy] = [chatId, accessToken, legacyAccessToken].map((text) => text?.trim() ?? "");
  if (!chat || !access) return { status: "not_needed" };
  return oncePerChat(chat, () => fill(chat, access, legacy ?? ""));
}

async function fill(chatId: string, accessToken: string, legacyAccessToken: string): Promise<LegacyChatFillResult> {
  const session = currentSession();
  const chat = await storedChat(chatId);
  if (!chat || !needsLegacyFill(chat.legacyImportState)) return { status: "not_needed" };
  // A token must not be used once its session has ended.
  const sync = async () => session.holds() && syncCompanion(accessToken);
  try {
    await serverClient().fillLegacyChat({ chatId, legacyAccessToken });
  } catch (error) {
    await sync().catch(() => undefined);
    return { status: "failed", message: companionRPCErrorMessage(error, "errors.local.legacyFillFailed") };
  }
  await sync();
  return { status: "accepted" };
}

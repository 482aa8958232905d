import { Code, ConnectError } from "@connectrpc/connect";
import { createStore } from "zustand/vanilla";
import { getCompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage, isUnanswered } from "@/core/rpc/failureTexts";
import { askTwice, deleteOnce } from "@/core/rpc/once";
import { currentSession } from "@/core/sessionGuard";
import { beingStickerCache, phoneStickerCache } from "@/data/media/imageCaches";
import { isStickerStored } from "@/data/queries/stickers";
import { ensureCompanionRevision, syncCompanion } from "@/data/sync/pullSync";
import { systemClock } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";
import type { ImageDraft } from "@/session/imageEdits";
import { sessionStore } from "@/session/state";

/** An image on its way into a set. It keeps its id for as long as it is tried, so the server never has it twice. */
export type PhoneStickerDraft = { id: string; image: ImageDraft };

/** Animated pictures can be large, and phones slow. */
const ADD_DEADLINE_MS = 150_000;

const signedIn = () => sessionStore.getState().accessToken ?? "";

/** What can be done with one set of stickers: a being's, or without an id the user's own. */
export function createStickerOperations(beingId = "") {
  const store = createStore(() => ({ busy: false, error: "" }));
  /** The same selection, copied again after a failure, is the same request. */
  let copying: { selection: string; requestId: string } | undefined;

  const setError = (error: string) => store.setState({ error });

  /** One deletion or copy at a time. */
  async function change(work: (accessToken: string) => Promise<void>, failureText: string): Promise<boolean> {
    const accessToken = signedIn();
    if (store.getState().busy || !accessToken) return false;
    const session = currentSession();
    store.setState({ busy: true, error: "" });
    try {
      await work(accessToken);
      return session.holds();
    } catch (failure) {
      if (session.holds()) setError(companionRPCErrorMessage(failure, failureText));
      return false;
    } finally {
      store.setState({ busy: false });
    }
  }

  return {
    store,
    setError,

    /** Fails with the text to show. Several may run at once. */
    async addSticker({ id, image }: PhoneStickerDraft): Promise<void> {
      const [session, accessToken, startedAt] = [currentSession(), signedIn(), systemClock.now()];
      let phase = "rpc";
      const logged = (details: object) => ({
        stickerId: id,
        beingId,
        ...details,
        durationMs: systemClock.now() - startedAt,
      });
      const requireSession = () => {
        if (!accessToken || !session.holds()) throw new Error("sticker_session_changed");
      };
      setError("");
      try {
        requireSession();
        const { mimeType } = image;
        const content = new Uint8Array(image.content);
        const { stickerId, requiredRevision } = await getCompanionClient({ accessToken }).addPhoneSticker(
          { beingId, stickerId: id, content, mimeType },
          { timeoutMs: ADD_DEADLINE_MS },
        );
        requireSession();
        phase = "cache";
        await (beingId ? beingStickerCache : phoneStickerCache).storeDraft(stickerId, image);
        phase = "sync";
        await ensureCompanionRevision(accessToken, requiredRevision);
        console.info("[sticker_import]", logged({ phase: "complete" }));
      } catch (failure) {
        console.warn("[sticker_import]", logged({ phase, code: Code[ConnectError.from(failure).code] }));
        const mayBeThere = phase === "rpc" && isUnanswered(failure) && accessToken && session.holds();
        if (mayBeThere && (await arrivesBySync().catch(() => false))) {
          return console.info("[sticker_import]", logged({ phase: "recovered_from_sync" }));
        }
        throw new Error(companionRPCErrorMessage(failure, "phone.stickers.addFailed"));
      }

      async function arrivesBySync(): Promise<boolean> {
        await syncCompanion(accessToken);
        return session.holds() && (await isStickerStored(id, beingId)) && session.holds();
      }
    },

    async deleteSticker(stickerId: string): Promise<void> {
      await change(async (accessToken) => {
        const answer = await deleteOnce(() =>
          getCompanionClient({ accessToken }).deletePhoneSticker({ stickerId, beingId }),
        );
        await ensureCompanionRevision(accessToken, answer?.requiredRevision ?? 0n);
      }, "phone.stickers.deleteFailed");
    },

    /** Gives true once this being has them too. */
    async copyStickers(sourceBeingId: string, stickerIds: readonly string[]): Promise<boolean> {
      if (!beingId || stickerIds.length === 0) return false;
      return change(async (accessToken) => {
        const selection = JSON.stringify([sourceBeingId, [...stickerIds].sort()]);
        if (copying?.selection !== selection) copying = { selection, requestId: randomUUID() };
        const request = { beingId, sourceBeingId, stickerIds: [...stickerIds], requestId: copying.requestId };
        const answer = await askTwice(() => getCompanionClient({ accessToken }).copyBeingStickers(request));
        await ensureCompanionRevision(accessToken, answer.requiredRevision);
        copying = undefined;
      }, "phone.beingStickers.copyFailed");
    },
  };
}

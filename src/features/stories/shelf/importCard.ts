import { useEffect, useRef } from "react";
import { create } from "zustand";
import { feedback, showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { useClientSettings } from "@/core/settings/clientSettings";
import { LONG_PATIENCE_MS } from "@/core/shared/deadline";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { fromBase64 } from "@/platform/crypto";
import { askServer } from "@/session/server/askServer";
import { useAppStore } from "@/session/store";
import {
  DEFAULT_FILE_UPLOAD_MAX_MB,
  fileUploadMaxBytes,
  pickAndReadFile,
  UPLOAD_FILE_TOO_LARGE_CODE,
} from "@/ui/pickers";
import { isUnconfirmed } from "../conversation/pending";

/** A card whose upload wasn't confirmed, with the ids of the cards that existed before. */
interface OpenImport {
  content: Uint8Array;
  before: ReadonlySet<string>;
}

const isCardFile = (name: string, mimeType: string) =>
  mimeType.toLowerCase() === "image/png" || name.toLowerCase().endsWith(".png");

const isSame = (one: Uint8Array, other: Uint8Array) =>
  one.length === other.length && one.every((byte, place) => byte === other[place]);

/**
 * Finds a card that was imported although its answer got lost. The import has no request id, so the cards' contents are
 * compared.
 */
async function findArrived({ content, before }: OpenImport): Promise<string | undefined> {
  const list = await askServer((client) => client.listRoleplayCards({}));
  if (list.kind !== "answered") throw list.kind === "failed" ? list.failure : new Error("session_ended");
  for (const { id: cardId } of list.data.cards.filter(({ id }) => !before.has(id))) {
    const card = await askServer(
      (client) => client.getRoleplayCard({ cardId, includeOriginal: true }),
      LONG_PATIENCE_MS,
    );
    if (card.kind === "failed") throw card.failure;
    if (card.kind === "answered" && isSame(card.data.originalPng, content)) return cardId;
  }
  return undefined;
}

/** Kept outside the page, because an import continues when the user leaves. */
const useImport = create<{ isRunning: boolean; open?: OpenImport }>()(() => ({ isRunning: false }));
useAppStore.subscribe(({ userId }, before) => {
  if (userId !== before.userId) useImport.setState({ isRunning: false, open: undefined });
});

/** Brings a card from a file to the shelf. `onImported` gets its id and is awaited. */
export function useCardImport(cardIds: readonly string[], onImported: (cardId: string) => Promise<void>) {
  const { isRunning, open } = useImport();
  const [isPicking, runPicker] = useOneAtATime();
  /** Why the last card didn't come: that says nothing about the next one. */
  const complaint = useRef(0);

  async function upload(given: OpenImport): Promise<void> {
    const answer = await askServer((client) => client.importRoleplayCard({ content: given.content }), LONG_PATIENCE_MS);
    if (answer.kind === "ended") return;
    if (answer.kind === "answered") return finish(answer.data.id);
    if (!isUnconfirmed(answer.failure)) {
      useImport.setState({ open: undefined });
      throw answer.failure;
    }
    // Often only the answer was lost. Otherwise the way to try again says so on the page.
    const arrived = await findArrived(given).catch(() => undefined);
    if (arrived) await finish(arrived);
  }

  async function finish(cardId: string): Promise<void> {
    useImport.setState({ open: undefined });
    await onImported(cardId);
  }

  async function pick(): Promise<void> {
    const limit = useClientSettings.getState().values.upload.maxFileSizeMb || DEFAULT_FILE_UPLOAD_MAX_MB;
    const file = await pickAndReadFile(fileUploadMaxBytes(limit), isCardFile);
    if (!file) return;
    const picked = { content: fromBase64(file.content), before: new Set(cardIds) };
    await run(() => {
      useImport.setState({ open: picked });
      return upload(picked);
    });
  }

  async function retry(given: OpenImport): Promise<void> {
    const arrived = await findArrived(given);
    await (arrived ? finish(arrived) : upload(given));
  }

  const explain = (failure: unknown) => {
    const isTooLarge = failure instanceof Error && failure.message === UPLOAD_FILE_TOO_LARGE_CODE;
    const text = isTooLarge ? t("roleplay.fileTooLarge") : companionRPCErrorMessage(failure, "roleplay.importFailed");
    complaint.current = showFeedback({ kind: "error", text });
  };

  /** One upload at a time, on whichever page. */
  async function run(work: () => Promise<void>): Promise<void> {
    if (useImport.getState().isRunning) return;
    const session = currentSession();
    useImport.setState({ isRunning: true });
    await work().catch(explain);
    if (session.holds()) useImport.setState({ isRunning: false });
  }

  // The unconfirmed card may have arrived after all. If it is found, the page no longer offers to try again.
  const hasNewCard = open !== undefined && cardIds.some((id) => !open.before.has(id));
  useEffect(() => {
    if (!hasNewCard || isRunning) return;
    void findArrived(open).then(
      (cardId) => cardId && useImport.getState().open === open && useImport.setState({ open: undefined }),
      () => undefined,
    );
  }, [hasNewCard, isRunning, open]);

  return {
    isImporting: isRunning || isPicking,
    importCard() {
      feedback.remove(complaint.current);
      void runPicker(() => pick().catch(explain));
    },
    /** Set while it is unknown whether the last card has arrived. */
    retryImport: open && !isRunning ? () => void run(() => retry(open)) : undefined,
  };
}

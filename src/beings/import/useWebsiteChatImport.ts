import { useCallback, useEffect, useState } from "react";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import type { ChatImportPreview } from "@/core/rpc/gen/companion/v1/companion_pb";
import { LONG_PATIENCE_MS } from "@/core/shared/deadline";
import { askServer } from "@/session/askServer";
import { useAppStore } from "@/session/store";

const nothing = { preview: undefined as ChatImportPreview | undefined, error: "" };

/** The chats of the user's account on the earlier website. A renewed session keeps them. */
export function useWebsiteChatImport(enabled: boolean) {
  const userId = useAppStore((state) => state.userId);
  const legacyAccessToken = useAppStore((state) => state.legacyAccessToken?.trim() ?? "");
  const [attempt, setAttempt] = useState(0);
  const [shown, setShown] = useState(nothing);

  useEffect(() => {
    if (!enabled || !userId) return;
    let isCurrent = true;
    setShown(nothing);
    void askServer((client) => client.previewChatImport({ website: { legacyAccessToken } }), LONG_PATIENCE_MS).then(
      (answer) => {
        if (!isCurrent || answer.kind === "ended") return;
        if (answer.kind === "answered") setShown({ preview: answer.data, error: "" });
        else setShown({ preview: undefined, error: companionRPCErrorMessage(answer.failure, "import.parseFailed") });
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [enabled, userId, legacyAccessToken, attempt]);

  return { ...shown, retry: useCallback(() => setAttempt((before) => before + 1), []) };
}

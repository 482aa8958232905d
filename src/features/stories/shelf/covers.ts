import { useCallback, useEffect, useState } from "react";
import { createLimit } from "@/core/shared/async";
import { toBase64 } from "@/platform/crypto";
import { askServer } from "@/session/askServer";

/** A cover is the whole imported file, of several megabytes: more at once would fill the connection and the memory. */
const inTurn = createLimit(2);
const DEADLINE_MS = 90_000;

/** The picture of a card, held as long as it is shown. */
export function useCover(cardId: string) {
  const [attempt, setAttempt] = useState(0);
  const [cover, setCover] = useState<{ uri: string; failed: boolean }>({ uri: "", failed: false });
  useEffect(() => {
    let isShown = true;
    void inTurn(async () => {
      // It has scrolled away before its turn came.
      if (!isShown) return;
      const answer = await askServer(
        (client) => client.getRoleplayCard({ cardId, includeOriginal: true }),
        DEADLINE_MS,
      );
      if (!isShown || answer.kind === "ended") return;
      const png = answer.kind === "answered" ? answer.data.originalPng : new Uint8Array();
      const uri = png.length > 0 ? `data:image/png;base64,${toBase64(png)}` : "";
      setCover({ uri, failed: !uri });
    });
    return () => {
      isShown = false;
    };
  }, [cardId, attempt]);
  const fail = useCallback(() => setCover({ uri: "", failed: true }), []);
  const retry = useCallback(() => {
    setCover({ uri: "", failed: false });
    setAttempt((count) => count + 1);
  }, []);
  return { ...cover, fail, retry };
}

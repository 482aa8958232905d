import { useState } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { noteToldFailure } from "@/core/rpc/toldFailures";
import { createRequestIds } from "@/core/shared/requestIds";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { askServer } from "@/session/server/askServer";
import { serverChanged } from "@/session/server/serverData";
import { session } from "@/session/state";
import type { KeepsakeReference } from "./references";

/** Kept outside the selection, so that choosing the same messages again after a lost answer doesn't save them twice. */
const requests = createRequestIds();

/** Saves the chosen messages as a keepsake. Belongs to one selection: another one starts anew. */
export function useForwardFavorite(beingId: string, references: KeepsakeReference[]) {
  const [saved, setSaved] = useState(false);
  const [saving, run] = useOneAtATime();
  async function save(): Promise<void> {
    if (references.length === 0 || saved) return;
    const id = requests.idFor([session().userId, beingId, references]);
    const answer = await askServer((client) => client.saveForwardedMessages({ id, beingId, references }));
    if (answer.kind === "failed") {
      const text = t("growth.favoriteFailed");
      noteToldFailure(answer.failure, text);
      showFeedback({ kind: "error", text });
    }
    if (answer.kind !== "answered") return;
    requests.succeeded();
    setSaved(true);
    serverChanged("growth");
  }
  return { saved, saving, save: () => run(save) };
}

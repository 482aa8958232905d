import { useState } from "react";
import { tellFailure } from "@/core/feedback/tellFailure";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { deleteOnce } from "@/core/rpc/once";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { askServer } from "@/session/server/askServer";

interface Deletion<Item> {
  run(client: CompanionClient, item: Item): Promise<unknown>;
  /** What the user reads when the server gave no reason. */
  failureKey: string;
  /** Counts as part of the deletion: nothing else can be deleted until this has ended. */
  onDeleted(item: Item): unknown;
}

/**
 * Deletes something on the server once the user has confirmed it. After a failure the question stays open for another
 * try. If the user has left the page meanwhile, a toast tells them about the failure.
 */
export function useDeletion<Item>({ run, failureKey, onDeleted }: Deletion<Item>) {
  const [item, setItem] = useState<Item>();
  const [isDeleting, runOne] = useOneAtATime();
  const [failure, setFailure] = useState("");
  const isMounted = useIsMounted();

  async function remove(item: Item): Promise<void> {
    setFailure("");
    const answer = await askServer((client) => deleteOnce(() => run(client, item)));
    if (answer.kind !== "failed") setItem(undefined);
    else if (isMounted()) setFailure(companionRPCErrorMessage(answer.failure, failureKey));
    else tellFailure(answer.failure, failureKey);
    if (answer.kind === "answered") await onDeleted(item);
  }

  return {
    /** The item that the user is asked about; undefined while there is no question. */
    item,
    isDeleting,
    failure,
    /** For `AppFeedback`. */
    toast: { message: failure, onDismiss: () => setFailure("") },
    ask(about: Item | undefined) {
      setFailure("");
      setItem(() => about);
    },
    confirm: async () => void (item !== undefined && (await runOne(() => remove(item)))),
  };
}

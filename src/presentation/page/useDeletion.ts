import { useRef, useState } from "react";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { deleteOnce } from "@/core/rpc/once";
import { askServer } from "@/session/askServer";

interface Deletion<Item> {
  run(client: CompanionClient, item: Item): Promise<unknown>;
  /** What the user reads when the server gave no reason. */
  failureKey: string;
  /** What the page does then is part of the deletion: nothing else is deleted meanwhile. */
  onDeleted(item: Item): unknown;
}

/** Deletes something on the server once the user has confirmed it. After a failure the question stays, for another try. */
export function useDeletion<Item>({ run, failureKey, onDeleted }: Deletion<Item>) {
  const [item, setItem] = useState<Item>();
  const [isDeleting, setDeleting] = useState(false);
  const [failure, setFailure] = useState("");
  // A second tap comes before the first has been drawn.
  const running = useRef(false);

  async function confirm(): Promise<void> {
    if (item === undefined || running.current) return;
    running.current = true;
    setDeleting(true);
    setFailure("");
    const answer = await askServer((client) => deleteOnce(() => run(client, item)));
    if (answer.kind === "failed") setFailure(companionRPCErrorMessage(answer.failure, failureKey));
    else setItem(undefined);
    if (answer.kind === "answered") await onDeleted(item);
    running.current = false;
    setDeleting(false);
  }

  return {
    /** What the question is about; undefined while there is none. */
    item,
    isDeleting,
    failure,
    /** For `AppFeedback`. */
    toast: { message: failure, onDismiss: () => setFailure("") },
    ask(about: Item | undefined) {
      setFailure("");
      setItem(() => about);
    },
    confirm,
  };
}

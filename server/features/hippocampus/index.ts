/*
 * Answers the calls that list, read and change what a being remembers, and joins them with the
 * calls of loom.ts and personality.ts into one feature. All of them work on the same mind, which
 * is kept for an account and a being. Whatever changes the entries must also raise the mind's
 * version, which the loom notes in its turns.
 */
import { Code } from "@connectrpc/connect";
import type { Account } from "../../account";
import { refusal, type Feature } from "../../feature";
import { loomCalls } from "./loom";
import { personalityCalls } from "./personality";
import { mindOf, requireEntry, stateOf } from "./state";

const contentOf = (text: string) => {
  if (!text.trim()) throw refusal("hippocampus.memoryEmpty");
  return text.trim();
};

/** Adds a memory and gives its id. Without a `source`, the memory counts as written by the user. */
export function remember(account: Account, beingId: string, id: string, text: string, source = ""): string {
  const mind = mindOf(account, beingId);
  // The content is checked while the entry is being built, so empty text is refused before the
  // list or the version changes. New entries go in front, which other code relies on to find the
  // latest.
  mind.entries.unshift({ id, kind: source ? "context" : "editable", content: contentOf(text), source });
  mind.version++;
  return id;
}

export const hippocampus: Feature = {
  calls: {
    ...loomCalls,
    ...personalityCalls,
    listBeingMemoryCounts: (_, { account }) => ({
      counts: account.ledger.all("beings").map(({ id }) => ({
        beingId: id,
        memoryCount: BigInt(mindOf(account, id).entries.length),
      })),
    }),
    getHippocampus: ({ beingId }, { account }) => stateOf(account, beingId),
    // Both id and kind must match; otherwise the entry is left undefined and nothing is refused.
    getHippocampusEntry: ({ beingId, kind, entryId }, { account }) => ({
      entry: mindOf(account, beingId).entries.find((entry) => entry.id === entryId && entry.kind === kind),
    }),
    createBeingMemory({ beingId, content }, { server, account }) {
      remember(account, beingId, server.newId(), content);
      return {};
    },
    updateBeingMemory({ beingId, memoryId, content }, { account }) {
      const entry = requireEntry(account, beingId, memoryId);
      // Memories that came from a source can't be edited here, and the caller gets the same answer
      // as for an unknown id.
      if (entry.kind !== "editable") throw refusal("hippocampus.entryNotFound", Code.NotFound);
      entry.content = contentOf(content);
      // Reached only if the new content was accepted, so a refused edit leaves the version alone.
      mindOf(account, beingId).version++;
      return {};
    },
    deleteHippocampusEntry({ beingId, entryId }, { account }) {
      const mind = mindOf(account, beingId);
      const gone = requireEntry(account, beingId, entryId);
      mind.entries = mind.entries.filter((entry) => entry !== gone);
      mind.version++;
      return {};
    },
  },
};

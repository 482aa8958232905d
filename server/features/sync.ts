import type { Account } from "../account";
import { keptWith, type Feature } from "../feature";
import type { Collection, Records } from "../records";

/** The most revisions that one pull brings. With a limit, a device that lags far behind needs several pulls. */
export const pullLimits = keptWith((_account: Account) => ({ revisions: Infinity }));

/** `phone_mode_messages` is `phoneModeMessages` in a call's answer. */
const fieldOf = (collection: Collection) => collection.replace(/_(.)/g, (_, letter: string) => letter.toUpperCase());
const texts = (records: Records[Collection][]) => records.map((record) => JSON.stringify(record));

export const sync: Feature = {
  calls: {
    pullSync({ lastPulledRevision, initializeCollections }, { account }) {
      const { ledger } = account;
      const from = Number(lastPulledRevision);
      const to = Math.min(ledger.revision, from + pullLimits(account).revisions);
      const changes = [...ledger.since(from, to)].map(([collection, { created, updated, deleted }]) => [
        fieldOf(collection),
        { createdJson: texts(created), updatedJson: texts(updated), deletedIds: deleted },
      ]);
      return {
        ...Object.fromEntries(changes),
        snapshots: (initializeCollections as Collection[]).map((collection) => ({
          collection,
          recordsJson: texts(ledger.all(collection)),
        })),
        timestamp: BigInt(to),
      };
    },
  },
};

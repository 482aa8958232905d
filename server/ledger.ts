import { collections, type Collection, type Records } from "./records";

interface Entry {
  /** Undefined once the record is deleted. The entry stays, so that devices learn of the deletion. */
  record: Records[Collection] | undefined;
  created: number;
  changed: number;
}

export interface CollectionChanges {
  created: Records[Collection][];
  updated: Records[Collection][];
  deleted: string[];
}

export interface Write {
  put<Name extends Collection>(collection: Name, record: Records[Name]): void;
  remove(collection: Collection, id: string): void;
}

const OF_A_BEING: Collection[] = ["chats", "messages", "phone_mode_messages", "being_stickers"];

/** An account's records, each with the revision that last touched it. Every change gives the account a new revision. */
export class Ledger {
  revision = 0;
  private collections = new Map(collections.map((collection) => [collection, new Map<string, Entry>()]));

  find<Name extends Collection>(collection: Name, id: string): Records[Name] | undefined {
    return this.entries(collection).get(id)?.record as Records[Name] | undefined;
  }

  all<Name extends Collection>(collection: Name): Records[Name][] {
    const entries = [...this.entries(collection).values()];
    return entries.flatMap(({ record }) => (record ? [record as Records[Name]] : []));
  }

  /** Gives what the change did. A change that throws or writes nothing leaves everything as it was. */
  change(work: (write: Write) => void): Map<Collection, CollectionChanges> {
    const writes = new Map<Collection, Map<string, Records[Collection] | undefined>>();
    const note = (collection: Collection, id: string, record?: Records[Collection]) => {
      if (!writes.has(collection)) writes.set(collection, new Map());
      writes.get(collection)?.set(id, record);
    };
    work({ put: (collection, record) => note(collection, record.id, record), remove: note });
    if (writes.size > 0) this.revision += 1;

    const changes = new Map<Collection, CollectionChanges>();
    for (const [collection, records] of writes) {
      const touched = [...records].map(([id, record]) => this.apply(collection, id, record));
      changes.set(collection, changesOf(touched, this.revision - 1));
    }
    return changes;
  }

  /** What a device that holds revision `from` lacks of revision `to`. */
  since(from: number, to = this.revision): Map<Collection, CollectionChanges> {
    const isLacking = ([, { changed }]: [string, Entry]) => changed > from && changed <= to;
    return new Map(
      collections.map((collection) => {
        const lacking = [...this.entries(collection)].filter(isLacking);
        return [collection, changesOf(lacking, from)];
      }),
    );
  }

  private entries(collection: Collection): Map<string, Entry> {
    return this.collections.get(collection)!;
  }

  private apply(collection: Collection, id: string, record: Records[Collection] | undefined): [string, Entry] {
    const entries = this.entries(collection);
    const known = entries.get(id);
    const created = known?.record ? known.created : this.revision;
    const entry = { record, created, changed: this.revision };
    entries.set(id, entry);
    if (collection === "beings" && !record) this.forgetBeing(id);
    return [id, entry];
  }

  /** Of a deleted being only the being itself is reported: the device drops what belongs to it. */
  private forgetBeing(beingId: string): void {
    for (const collection of OF_A_BEING) {
      const entries = this.entries(collection);
      for (const [id, { record }] of entries) {
        if (record && "being_id" in record && record.being_id === beingId) entries.delete(id);
      }
    }
  }
}

/** What has become of these records since revision `from`. */
function changesOf(entries: [string, Entry][], from: number): CollectionChanges {
  const changes: CollectionChanges = { created: [], updated: [], deleted: [] };
  for (const [id, { record, created }] of entries) {
    if (!record) changes.deleted.push(id);
    else if (created > from) changes.created.push(record);
    else changes.updated.push(record);
  }
  return changes;
}

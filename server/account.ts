import { createHash } from "node:crypto";
import { Ledger, type CollectionChanges, type Write } from "./ledger";
import type { Collection, UserRecord } from "./records";

export interface StoredFile {
  mimeType: string;
  content: Uint8Array;
}

type Announce = (fromRevision: number, changes: Map<Collection, CollectionChanges>) => void;

export class Account {
  readonly ledger = new Ledger();
  /** Uploaded and generated files by the reference that a record names. */
  readonly files = new Map<string, StoredFile>();
  /** Language of the device that connected last. */
  language = "zh-CN";
  /** The user has deleted the account. What they wrote to other people stays. */
  isDeleted = false;
  private handled = new Map<string, Promise<unknown>>();

  constructor(
    readonly id: string,
    public password: string,
    private announce: Announce,
  ) {}

  get user(): UserRecord {
    const user = this.ledger.find("users", this.id);
    if (!user) throw new Error(`Account ${this.id} has no user record`);
    return user;
  }

  /** Changes records, tells the connected devices, and gives the revision that holds the change. */
  change(work: (write: Write) => void): bigint {
    const before = this.ledger.revision;
    const changes = this.ledger.change(work);
    if (this.ledger.revision > before) this.announce(before, changes);
    return BigInt(this.ledger.revision);
  }

  changeUser(values: Partial<UserRecord>): bigint {
    return this.change((write) => write.put("users", { ...this.user, ...values }));
  }

  /** A repeated request gets the first one's outcome without doing the work again. A failed one may be tried again. */
  once<Outcome>(requestId: string, work: () => Promise<Outcome> | Outcome): Promise<Outcome> {
    const known = this.handled.get(requestId) as Promise<Outcome> | undefined;
    if (known) return known;
    const running = (async () => work())();
    if (requestId) this.handled.set(requestId, running);
    running.catch(() => this.handled.delete(requestId));
    return running;
  }
}

export const sha256 = (content: Uint8Array) => createHash("sha256").update(content).digest("hex");

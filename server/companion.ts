import { Account } from "./account";
import { Faults } from "./faults";
import type { UserRecord } from "./records";
import { Sessions } from "./sessions";

const RECEIVED_KEPT = 1_000;

/** A message on the websocket, either way: its `type` and, with snake-case names, whatever belongs to that type. */
export interface Content {
  type: string;
  [field: string]: unknown;
}

/** What a device sent: a call, a message on the websocket or a download. Passwords and tokens are left out. */
export interface Received {
  name: string;
  userId: string;
  content: unknown;
}

export interface CompanionOptions {
  /** Ids count up from here. */
  firstId?: number;
  /** Prints to the console, where developers read verification codes. */
  print?: (line: string) => void;
}

/** Everything that the server knows, apart from how devices reach it. */
export class Companion {
  readonly accounts = new Map<string, Account>();
  readonly sessions = new Sessions();
  readonly faults = new Faults();
  readonly received: Received[] = [];
  readonly print: (line: string) => void;
  /** Sends a message to an account's connected devices. */
  tell: (account: Account, content: Content) => void = () => {};
  private lastId: bigint;

  constructor({ firstId = 95, print = () => {} }: CompanionOptions) {
    this.lastId = BigInt(firstId) - 1n;
    this.print = print;
  }

  newId(): string {
    this.lastId += 1n;
    return String(this.lastId);
  }

  addAccount(password: string, user: Omit<UserRecord, "id">): Account {
    const id = this.newId();
    const account: Account = new Account(id, password, (fromRevision, changes) =>
      this.tell(account, {
        type: "sync_changes",
        from_revision: fromRevision,
        revision: account.ledger.revision,
        ...Object.fromEntries(changes),
      }),
    );
    this.accounts.set(id, account);
    account.change((write) => write.put("users", { id, ...user }));
    return account;
  }

  /**
   * Finds an account by e-mail address or phone number. Upper and lower case matter only between two accounts that
   * differ in nothing else.
   */
  findAccount(identifier: string): Account | undefined {
    if (!identifier) return undefined;
    const accounts = [...this.accounts.values()];
    const small = identifier.toLowerCase();
    return (
      accounts.find(({ user }) => user.email === identifier || user.phone === identifier) ??
      accounts.find(({ user }) => user.email?.toLowerCase() === small)
    );
  }

  note(name: string, userId: string, content: unknown): void {
    const text = JSON.stringify(content, (key, value) => (/password|token|content$/i.test(key) ? undefined : value));
    this.received.push({ name, userId, content: text === undefined ? null : JSON.parse(text) });
    if (this.received.length > RECEIVED_KEPT) this.received.shift();
  }
}

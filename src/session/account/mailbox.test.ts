/*
 * Runs the mailbox store against the server's own mailbox feature without a network. Each client
 * method the store calls becomes a Call that waits in mockCalls until a test serves, answers or
 * refuses it, so the tests decide what overlaps and in which order answers arrive. The letters
 * live in account, which is noted when a call is made, so a late answer still concerns the user
 * who asked. Tests act on the store, let promises run with settled, and compare the outcome with
 * the server's letters.
 */
import { Code, ConnectError } from "@connectrpc/connect";
import { MailboxItemFilter, MailboxItemKind, type MailboxItem } from "@/core/rpc/gen/companion/v1/companion_pb";
import { startNewSession } from "@/core/sessionGuard";
import { seededRandom, seedFrom } from "@/core/shared/random.testing";
import type { Account } from "../../../server/account";
import type { Companion } from "../../../server/companion";
import { lettersOf, mailbox as feature, writeLetter } from "../../../server/features/mailbox";
import { initialSessionState, setSession } from "../state";
import { useMailboxStore } from "./mailbox";

/** A call on its way: first the server does it, later its answer reaches the app. */
interface Call {
  name: string;
  /**
   * Runs the server's part once; a second run does nothing, so the answer stays the one computed
   * then.
   */
  serve(): void;
  answer(): void;
  /**
   * Fails the call before the server has done it; once it is served, this does nothing and the
   * call keeps waiting.
   */
  refuse(code?: Code): void;
}
/**
 * Oldest first. A finished call leaves by replacing the array, so a loop over an earlier copy
 * isn't disturbed.
 */
let mockCalls: Call[] = [];
let account = {} as Account;
let nextId = 1;
const server = { tell: () => undefined, newId: () => String(nextId++) } as unknown as Companion;

function mockCall(name: string, request: never): Promise<unknown> {
  // Kept for later: signIn may change the account while this call still waits.
  const owner = account;
  return new Promise((resolve, reject) => {
    let deliver: (() => void) | undefined;
    const end = (settle: () => void) => {
      mockCalls = mockCalls.filter((one) => one !== call);
      settle();
    };
    const call: Call = {
      name,
      serve() {
        if (deliver) return;
        try {
          const answer = (feature.calls as Record<string, (...given: unknown[]) => unknown>)[name]!(request, {
            server,
            account: owner,
          });
          // Only stored here. The app hears nothing until answer() runs it, and by then the
          // server's letters may have changed again.
          deliver = () => resolve(answer);
        } catch (failure) {
          // An error thrown by the server travels the same way as an answer, so it can arrive late
          // too.
          deliver = () => reject(failure as Error);
        }
      },
      answer: () => (call.serve(), end(deliver!)),
      refuse: (code = Code.Internal) => {
        if (!deliver) end(() => reject(new ConnectError("no", code)));
      },
    };
    mockCalls.push(call);
  });
}

// Jest lifts this call above the imports and lets its factory use outer variables only if their
// names begin with mock, so mockCall and mockCalls must keep that prefix.
jest.mock("@/core/rpc/client", () => ({
  ...jest.requireActual("@/core/rpc/client"),
  getCompanionClient: () => new Proxy({}, { get: (_, name: string) => (request: never) => mockCall(name, request) }),
}));

const mailbox = useMailboxStore.getState;
/**
 * setImmediate fires after the waiting promise callbacks, so the store has by then gone as far as
 * it can without another answer.
 */
const settled = () => new Promise<void>((resolve) => setImmediate(resolve));
const unread = () =>
  lettersOf(account).filter(({ kind, isRead }) => kind === MailboxItemKind.SYSTEM_NOTIFICATION && !isRead);

/**
 * Answers calls oldest first until none is left. An answer may lead to new calls, such as the
 * refresh after marking a letter, so promises must run before each look at the queue.
 */
async function drain() {
  await settled();
  while (mockCalls.length > 0) {
    mockCalls[0]!.answer();
    await settled();
  }
}
const answerNext = () => (mockCalls[0]!.answer(), settled());

/**
 * The account must be in place before the refresh, since mockCall notes the owner as soon as the
 * store calls.
 */
function signIn(userId: string, itsAccount = {} as Account) {
  startNewSession();
  account = itsAccount;
  setSession({ ...initialSessionState, authPhase: "authenticated", userId, accessToken: `token ${userId}` });
  mailbox().setSession(userId, `token ${userId}`);
  // The signed-in shell refreshes the mailbox at this moment, too.
  void mailbox().refresh();
}
/**
 * Writes letters on the server only. Its tell does nothing here, so the store learns of them when
 * it next asks.
 */
const receive = (count: number) => {
  for (let i = 0; i < count; i++)
    writeLetter(server, account, { title: `Letter ${nextId}`, body: "Hello", occurredAt: nextId });
};

// Drains the refresh of the sign-in, so each test starts with an empty queue and a signed-in user
// without letters.
beforeEach(async () => {
  mockCalls = [];
  mailbox().reset();
  signIn("1");
  await drain();
});

test("however many ask during a refresh, one more follows, and the list opens for the one who wanted it", async () => {
  receive(1);
  const asked = [mailbox().refresh(), mailbox().refresh(true), mailbox().refresh()];
  await answerNext();
  // Three requests made one call. Its answer starts the queued second fetch, and the list stays
  // closed until that one ends too.
  expect([mockCalls.length, mailbox().listVisible]).toEqual([1, false]);
  await answerNext();
  await Promise.all(asked);
  expect(mailbox()).toMatchObject({ listVisible: true, unreadCount: 1, loading: false });
  expect(mockCalls).toEqual([]);
});

test("the list stays closed for who has closed it, opened a letter or has nothing to read", async () => {
  void mailbox().refresh(true);
  await drain();
  expect(mailbox().listVisible).toBe(false);
  receive(2);
  void mailbox().refresh(true);
  // Closing raises the visibility counter while the refresh runs, so its success no longer opens
  // the list, though two letters are unread.
  mailbox().closeList();
  await drain();
  expect(mailbox().listVisible).toBe(false);
  void mailbox().refresh(true);
  void mailbox().openDetail(mailbox().unreadItems[0]!);
  await drain();
  expect(mailbox()).toMatchObject({ listVisible: false, unreadCount: 1, detail: { isRead: true, body: "Hello" } });
});

test("a letter counts as read only once its text is there; closing it leads back to the others", async () => {
  receive(2);
  void mailbox().refresh(true);
  await drain();
  const letter = mailbox().unreadItems[0]!;
  void mailbox().openDetail(letter);
  await settled();
  expect(mockCalls.map(({ name }) => name)).toEqual(["getMailboxItem"]);
  await answerNext();
  // The text has arrived but the call that marks it read still waits, hence both letters still
  // count and loading goes on.
  expect(mailbox()).toMatchObject({ unreadCount: 2, detailLoading: true, detail: { title: letter.title } });
  await drain();
  mailbox().closeDetail();
  expect(mailbox()).toMatchObject({ unreadCount: 1, listVisible: true, detail: null });
  void mailbox().openDetail(mailbox().unreadItems[0]!);
  await drain();
  mailbox().closeDetail();
  // The letter was opened from the list, but no unread one remains, so closing it has no list to
  // return to.
  expect(mailbox()).toMatchObject({ unreadCount: 0, listVisible: false });
});

test("a letter of a kind that only a newer server knows opens, and none is marked read by its number", async () => {
  writeLetter(server, account, { title: "A parcel", body: "It waits", kind: 7 });
  void mailbox().openDetail(lettersOf(account)[0]!);
  await settled();
  await answerNext();
  // A call to mark the letter read would still be waiting in the queue here.
  expect([mailbox().detail?.body, mockCalls]).toEqual(["It waits", []]);
});

test("a reload that takes an opening's place tells why no letter came, and nothing pops up later", async () => {
  receive(1);
  void mailbox().openDetail(unread()[0]!);
  mailbox().invalidate();
  await settled();
  // Refuses both loads. The first is outdated and stays silent; the second replaced it before any
  // letter showed, so it must report the failure.
  mockCalls.filter(({ name }) => name === "getMailboxItem").forEach((call) => call.refuse());
  await drain();
  expect(mailbox()).toMatchObject({ detail: null, detailLoading: false });
  expect(mailbox().error).not.toBe("");
  mailbox().invalidate();
  await drain();
  expect(mailbox().detail).toBeNull();
});

test("a letter that is gone closes without a word; any other failed reload leaves it shown", async () => {
  receive(1);
  void mailbox().openDetail(unread()[0]!);
  await drain();
  // Internal comes first because NotFound closes the letter and leaves nothing to reload.
  for (const [code, shown] of [
    [Code.Internal, true],
    [Code.NotFound, false],
  ] as const) {
    mailbox().invalidate();
    await settled();
    mockCalls.find(({ name }) => name === "getMailboxItem")!.refuse(code);
    await drain();
    expect([mailbox().detail !== null, mailbox().error]).toEqual([shown, ""]);
  }
});

test("a refresh takes back the failure that it has shown itself, no other", async () => {
  void mailbox().refresh(true);
  void mailbox().refresh();
  // The second request has queued another fetch, so this failure shows its error and the fetch
  // that follows can clear it.
  mockCalls[0]!.refuse();
  await settled();
  expect(mailbox().error).not.toBe("");
  await drain();
  expect(mailbox().error).toBe("");
});

const ROUNDS = 40;
const STEPS = 40;
/**
 * The seed appears in the test's name, so a failing run tells which value to set to repeat it.
 */
const seed = seedFrom(process.env.OSTREL_MAILBOX_SEED);

test(`in whatever order things happen, the app ends with the server's letters (OSTREL_MAILBOX_SEED=${seed})`, async () => {
  const { random, below } = seededRandom(seed);
  /** Mailboxes may be empty. */
  const oneOf = <Value>(values: readonly Value[]): Value | undefined => values[below(values.length)];
  // Accounts outlast a change of user, so signing in again finds the same letters.
  const accounts = new Map(["1", "2"].map((userId) => [userId, {} as Account]));
  /** What has become of the letter that the user tapped last. */
  let tapped: "waiting" | "shown" | "explained" | "left" = "left";
  const stopWatching = useMailboxStore.subscribe(({ detail, error }) => {
    if (tapped === "waiting" && detail) tapped = "shown";
    if (tapped === "waiting" && error) tapped = "explained";
  });
  const open = (letter: MailboxItem | undefined) => {
    if (!letter) return;
    tapped = "left";
    void mailbox().openDetail(letter);
    // Set only after openDetail has cleared the previous letter and error; otherwise the watcher
    // would take those for the outcome of this tap.
    tapped = "waiting";
  };
  // What the user and the server may do. Up to 30 letters arrive at once, more than a page of 20,
  // so loadMore has work.
  const steps: (() => void)[] = [
    () => open(oneOf(mailbox().unreadItems)),
    () => open(oneOf(lettersOf(account))),
    () => void mailbox().refresh(random() < 0.5),
    () => void mailbox().loadMore(),
    () => void (random() < 0.2 && mailbox().markAllRead()),
    () => mailbox().closeList(),
    () => ((tapped = "left"), mailbox().closeDetail()),
    () => (receive(Math.ceil(random() * 30)), mailbox().invalidate(random() < 0.3)),
    () => {
      lettersOf(account).splice(Math.floor(random() * 5), 1);
      mailbox().invalidate();
    },
    () => {
      if (random() > 0.1) return;
      const userId = oneOf(["1", "2"])!;
      // Both checks must precede signIn's change of userId. Another user's arrival drops the open
      // letter, so nothing is owed for that tap.
      if (userId !== mailbox().userId) tapped = "left";
      if (userId !== mailbox().userId) signIn(userId, accounts.get(userId));
    },
  ];
  // Serving without answering lets answers grow old. List calls are never refused: a failed
  // background refresh would leave the list outdated and the final comparison would fail.
  const deliveries: (() => void)[] = [
    () => oneOf(mockCalls)?.serve(),
    () => oneOf(mockCalls)?.answer(),
    () => oneOf(mockCalls.filter(({ name }) => /^getMail|^mark/.test(name)))?.refuse(),
  ];
  signIn("1", accounts.get("1"));
  for (let round = 0; round < ROUNDS; round++) {
    for (let step = 0; step < STEPS; step++) {
      oneOf(random() < 0.4 ? steps : deliveries)!();
      // Without this pause, in about three of ten cases, several events hit the store before it
      // can react.
      if (random() < 0.7) await settled();
    }
    await drain();
    const { detail, unreadItems } = mailbox();
    expect(mailbox()).toMatchObject({ unreadCount: unread().length, loading: false, detailLoading: false });
    // The loaded letters must be the first of the server's unread ones, in its order; later pages
    // may be absent.
    expect(unreadItems.map(({ sourceId }) => sourceId)).toEqual(
      unread()
        .slice(0, unreadItems.length)
        .map(({ sourceId }) => sourceId),
    );
    // With 25 unread and 20 loaded the cursor must be set; with all 25 loaded it must be empty.
    expect(mailbox().nextCursor !== "").toBe(unreadItems.length < unread().length);
    expect(tapped).not.toBe("waiting");
    mailbox().invalidate();
    await drain();
    // A letter that was closed before this reload must not come back through it.
    if (!detail) expect(mailbox().detail).toBeNull();
  }
  stopWatching();
});

test("the server gives letters page by page, and each tab its own", () => {
  receive(25);
  const list = (filter: MailboxItemFilter, cursor = "") =>
    feature.calls!.listMailboxItems!({ filter, cursor, pageSize: 20 } as never, { server, account }) as {
      items: MailboxItem[];
      nextCursor: string;
    };
  const first = list(MailboxItemFilter.ALL);
  receive(1);
  // A letter arriving between the pages must not shift them: the second page holds the 5 left of
  // the first 25, not 6.
  expect(list(MailboxItemFilter.ALL, first.nextCursor)).toMatchObject({ items: { length: 5 }, nextCursor: "" });
  expect(list(MailboxItemFilter.SENT_FEEDBACK).items).toEqual([]);
});

import { Code, ConnectError } from "@connectrpc/connect";
import { create } from "zustand";
import { isUnread } from "@/core/letterKinds";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { MailboxItemFilter, type MailboxItem } from "@/core/rpc/gen/companion/v1/companion_pb";
import { askServer } from "../server/askServer";
import { serverChanged } from "../server/serverData";

export const MAILBOX_PAGE_SIZE = 20;

interface MailboxState {
  userId: string;
  accessToken: string;
  /** The server's count; the list below may hold only its first pages. */
  unreadCount: number;
  unreadItems: MailboxItem[];
  /** Empty when all unread letters are loaded. */
  nextCursor: string;
  loading: boolean;
  /** The sheet with the unread letters is open. */
  listVisible: boolean;
  /** The letter shown in full. */
  detail: MailboxItem | null;
  /** Stays true until the letter is marked as read, though the letter already shows. */
  detailLoading: boolean;
  /** Closing the letter opens the list of unread letters again. */
  detailReturnsToList: boolean;
  /** Rises whenever the mailbox has changed, so that pages with lists of their own load them again. */
  invalidationVersion: number;
  error: string;

  /** Forgets everything when the user changes; a renewed token of the same user changes nothing else. */
  setSession(userId: string, accessToken: string): void;
  /** Resolves to whether the list is up to date. With `showErrors` it also opens the list, if anything is unread. */
  refresh(showErrors?: boolean): Promise<boolean>;
  /** Shows the unread letters, unless a letter is open. */
  openList(): void;
  invalidate(showErrors?: boolean): void;
  loadMore(): Promise<void>;
  closeList(): void;
  /** Settles when the letter is there and, if it was unread, marked read. */
  openDetail(item: MailboxItem): Promise<void>;
  closeDetail(): void;
  /** Resolves to whether the server has marked all letters as read. */
  markAllRead(): Promise<boolean>;
  clearError(): void;
  reset(): void;
}

const initial = {
  userId: "",
  accessToken: "",
  unreadCount: 0,
  unreadItems: [] as MailboxItem[],
  nextCursor: "",
  loading: false,
  listVisible: false,
  detail: null,
  detailLoading: false,
  detailReturnsToList: false,
  invalidationVersion: 0,
  error: "",
};

/** Shared by the list of unread letters and the open letter. */
interface Mailbox {
  get(): MailboxState;
  set(part: Partial<MailboxState>): void;
  /**
   * Each counter guards one part of the state: work that began before its counter rose must no longer write that part.
   */
  generation: Record<"list" | "visibility" | "detail" | "loading" | "error", number>;
  fail(failure: unknown, key: string): void;
}

/** A running refresh, shared by all callers that ask for one meanwhile. */
interface Flight {
  /** A caller has asked since the current fetch began, so one more fetch follows. */
  queued: boolean;
  showErrors: boolean;
  succeeded: boolean;
  /** Identifies the error that this refresh has shown, so that a later success removes no other error. */
  errorVersion: number | null;
  done: Promise<void>;
}

/** The letters that wait to be read. */
function createUnreadLetters({ get, set, generation, fail }: Mailbox) {
  let flight: Flight | null = null;

  function startLoading(): number {
    set({ loading: true });
    return ++generation.loading;
  }

  function endLoading(began: number): void {
    if (generation.loading === began) set({ loading: false });
  }

  const askForUnread = (cursor: string) =>
    askServer((client) =>
      client.listMailboxItems({
        filter: MailboxItemFilter.UNREAD_SYSTEM_NOTIFICATIONS,
        pageSize: MAILBOX_PAGE_SIZE,
        cursor,
      }),
    );

  async function fetchUntilCurrent(run: Flight): Promise<void> {
    const began = startLoading();
    do await fetchUnread(run);
    while (run.queued && flight === run);
    // No `await` may come between the last check of `queued` and this line, or a new refresh request would be lost.
    if (flight === run) flight = null;
    endLoading(began);
  }

  async function fetchUnread(run: Flight): Promise<void> {
    run.queued = false;
    run.succeeded = false;
    const began = generation.list;
    const answer = await askForUnread("");
    if (answer.kind === "ended") return;
    if (answer.kind === "failed") {
      if (!run.showErrors) return;
      fail(answer.failure, "errors.operations.loadMailboxFailed");
      run.errorVersion = generation.error;
    } else if (generation.list === began) {
      const { items, nextCursor, unreadCount } = answer.data;
      const hasMendedItself = run.errorVersion === generation.error;
      run.errorVersion = null;
      run.succeeded = true;
      generation.list++;
      if (hasMendedItself) get().clearError();
      set({
        unreadCount: Number(unreadCount),
        unreadItems: items,
        nextCursor,
        listVisible: get().listVisible && unreadCount > 0n,
      });
    }
  }

  function joinFlight(showErrors: boolean): Flight {
    if (flight) {
      flight.queued = true;
      flight.showErrors ||= showErrors;
      return flight;
    }
    flight = { showErrors, queued: false, succeeded: false, errorVersion: null, done: Promise.resolve() };
    flight.done = fetchUntilCurrent(flight);
    return flight;
  }

  return {
    forget: () => void (flight = null),
    actions: {
      async refresh(showErrors = false) {
        const { userId, clearError, openList } = get();
        if (!userId) return false;
        const began = generation.visibility;
        if (showErrors) clearError();
        const run = joinFlight(showErrors);
        await run.done;
        if (showErrors && run.succeeded && generation.visibility === began) openList();
        return run.succeeded;
      },
      openList() {
        const { detail, detailLoading, unreadCount } = get();
        if (!detail && !detailLoading && unreadCount > 0) set({ listVisible: true });
      },
      async loadMore() {
        const { nextCursor, loading } = get();
        if (!nextCursor || loading) return;
        const list = generation.list;
        const began = startLoading();
        const answer = await askForUnread(nextCursor);
        // The list was replaced meanwhile, so this page no longer belongs to it.
        if (generation.list === list && get().nextCursor === nextCursor) {
          if (answer.kind === "failed") fail(answer.failure, "errors.operations.loadMailboxFailed");
          else if (answer.kind === "answered") {
            const { items, nextCursor: next } = answer.data;
            set({ unreadItems: [...get().unreadItems, ...items], nextCursor: next });
          }
        }
        endLoading(began);
      },
      closeList() {
        generation.visibility++;
        set({ listVisible: false });
      },
      async markAllRead() {
        const { userId, unreadCount, refresh } = get();
        if (!userId || unreadCount === 0) return false;
        const answer = await askServer((client) => client.markAllAdminLettersRead({}));
        if (answer.kind === "failed") fail(answer.failure, "errors.operations.markReadFailed");
        if (answer.kind !== "answered") return false;
        generation.list++;
        set({ unreadCount: 0, unreadItems: [], nextCursor: "", listVisible: false });
        void refresh();
        return true;
      },
    },
  };
}

type Target = Pick<MailboxItem, "kind" | "sourceId" | "isRead">;

/** The one letter that is open in full. */
function createOpenLetter({ get, set, generation, fail }: Mailbox) {
  let target: Target | null = null;

  const returnToList = () =>
    set({
      detail: null,
      detailLoading: false,
      detailReturnsToList: false,
      listVisible: get().detailReturnsToList && get().unreadItems.length > 0,
    });

  async function load(opened: Target, showErrors: boolean): Promise<void> {
    const began = ++generation.detail;
    const isCurrent = () => generation.detail === began;
    const answer = await askServer(async (client) => {
      const { item } = await client.getMailboxItem({ kind: opened.kind, sourceId: opened.sourceId });
      if (!item) throw new Error("mailbox_item_missing");
      return item;
    });
    if (!isCurrent()) return;
    if (answer.kind === "answered") {
      set({ detail: answer.data });
      if (isUnread(opened)) await markRead(opened, isCurrent);
    } else {
      const isLost = answer.kind === "ended" || ConnectError.from(answer.failure).code === Code.NotFound;
      if (showErrors || isLost) {
        target = null;
        returnToList();
        if (showErrors && answer.kind === "failed") fail(answer.failure, "errors.operations.loadMailFailed");
        return;
      }
    }
    if (isCurrent()) set({ detailLoading: false });
  }

  async function markRead(opened: Target, isCurrent: () => boolean): Promise<void> {
    const answer = await askServer((client) => client.markAdminLetterRead({ adminLetterId: opened.sourceId }));
    if (answer.kind === "failed") fail(answer.failure, "errors.operations.markReadFailed");
    if (answer.kind !== "answered") return;
    // A later reload of the letter doesn't mark it again.
    opened.isRead = true;
    generation.list++;
    const held = get();
    const unreadItems = held.unreadItems.filter(({ sourceId }) => sourceId !== opened.sourceId);
    const wasListed = unreadItems.length < held.unreadItems.length;
    const unreadCount = Math.max(0, held.unreadCount - (wasListed ? 1 : 0));
    set({
      unreadItems,
      unreadCount,
      listVisible: held.listVisible && unreadCount > 0 && unreadItems.length > 0,
      invalidationVersion: held.invalidationVersion + 1,
      ...(isCurrent() && held.detail && { detail: { ...held.detail, isRead: true } }),
    });
    serverChanged("mailbox");
    void held.refresh();
  }

  return {
    forget: () => void (target = null),
    reload() {
      if (!target) return;
      set({ detailLoading: true });
      // If the letter hasn't appeared yet, this load replaces the first one and must show its error in its place.
      void load(target, get().detail === null);
    },
    actions: {
      async openDetail({ kind, sourceId, isRead }: MailboxItem) {
        const { userId, listVisible, clearError } = get();
        if (!userId) return;
        generation.visibility++;
        clearError();
        target = { kind, sourceId, isRead };
        set({ detailReturnsToList: listVisible, listVisible: false, detail: null, detailLoading: true });
        await load(target, true);
      },
      closeDetail() {
        target = null;
        generation.detail++;
        generation.visibility++;
        returnToList();
      },
    },
  };
}

/** The letters of the signed-in user, and which of them is open. */
export const useMailboxStore = create<MailboxState>()((set, get) => {
  const generation = { list: 0, visibility: 0, detail: 0, loading: 0, error: 0 };
  function fail(failure: unknown, key: string): void {
    generation.error++;
    set({ error: companionRPCErrorMessage(failure, key) });
  }
  const unread = createUnreadLetters({ get, set, generation, fail });
  const letter = createOpenLetter({ get, set, generation, fail });

  function begin(userId: string, accessToken: string): void {
    unread.forget();
    letter.forget();
    for (const name of Object.keys(generation) as (keyof typeof generation)[]) generation[name]++;
    set({ ...initial, userId, accessToken });
  }

  return {
    ...initial,
    ...unread.actions,
    ...letter.actions,
    setSession(userId, accessToken) {
      if (userId !== get().userId) begin(userId, accessToken);
      else if (accessToken !== get().accessToken) set({ accessToken });
    },
    invalidate(showErrors = false) {
      set({ invalidationVersion: get().invalidationVersion + 1 });
      void get().refresh(showErrors);
      letter.reload();
    },
    clearError() {
      generation.error++;
      set({ error: "" });
    },
    reset: () => begin("", ""),
  };
});

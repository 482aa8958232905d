import { Code, ConnectError } from "@connectrpc/connect";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import type { GetRoleplayMessagesResponse, RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import type { Timer } from "@/platform/clock";
import { CALL, isReplyRunning, mergeRoleplayMessages, untouched, type Story } from "./story";

/** How long after a refresh the next one follows, while the server is making something. */
const FOLLOW_MS = 2000;

export type ChatCopy = ReturnType<typeof createChatCopy>;

/**
 * The copy of the chat that the screen shows. The server doesn't push changes, so the chat is read repeatedly. `onRead`
 * may continue its work until newer messages are shown.
 */
export function createChatCopy(story: Story, onRead: (isCurrent: () => boolean) => Promise<void>) {
  const { cardId, chat, clock, get, set, holds } = story;
  /** Increased when a message is replaced by a change's answer. Refreshes that began earlier are outdated then. */
  let version = 0;
  let refreshing: { version: number; ended: Promise<boolean>; next?: Promise<boolean> } | undefined;
  let wantsAll = false;
  let refreshRequests = 0;
  let failures = 0;
  let timer: Timer | undefined;
  let isLoadingOlder = false;

  /**
   * Reads the chat again: everything that is shown, or only what is new. A call during a refresh waits for another one
   * after it, since the running one may miss the latest change. Resolves with true if the chat was read.
   */
  function refreshConversation(reach: "all" | "newest" = "all"): Promise<boolean> {
    refreshRequests++;
    wantsAll ||= reach === "all";
    const current = refreshing;
    if (current?.version === version) {
      return (current.next ??= current.ended.then(() => refreshConversation("newest")));
    }
    if (!story.isShown) return Promise.resolve(false);
    clock.clearTimeout(timer);
    const refresh: NonNullable<typeof refreshing> = {
      version,
      ended: readChat(version).finally(() => {
        if (refreshing !== refresh) return;
        refreshing = undefined;
        followWork();
      }),
    };
    refreshing = refresh;
    return refresh.ended;
  }

  /**
   * Schedules the next refresh while the server is working or after a failure, because nothing else reports progress or
   * a restored connection.
   */
  function followWork(): void {
    clock.clearTimeout(timer);
    const { draftRunning, imageRunning, pending } = get();
    const awaitsDraft = pending?.kind === "draft" && pending.accepted;
    const isWorking = isReplyRunning(get()) || draftRunning || imageRunning || awaitsDraft;
    if (!story.isShown || !(isWorking || failures > 0)) return;
    timer = clock.setTimeout(() => void refreshConversation("newest"), FOLLOW_MS * 2 ** Math.min(failures, 4));
  }

  const readPage = (beforeId?: bigint) => story.client().getRoleplayMessages({ ...chat, beforeId }, CALL);

  async function readChat(mine: number): Promise<boolean> {
    const isCurrent = () => mine === version && story.isShown && holds();
    const readsAll = wantsAll || !get().initialReady;
    wantsAll = false;
    const knownLine = get().takenLine;
    /** True if messages are missing between this page and those on screen. */
    const hasGap = ({ messages: [first] }: GetRoleplayMessagesResponse) => {
      const shown = get().messages;
      const until = readsAll ? shown[0] : shown.at(-1);
      return first !== undefined && until !== undefined && first.id > until.id;
    };
    try {
      const [card, newest] = await Promise.all([
        readsAll ? story.client().getRoleplayCard({ cardId }, CALL) : get().card,
        readPage(),
      ]);
      let last = newest;
      const messages = [...newest.messages];
      while (isCurrent() && last.hasOlder && hasGap(last)) {
        last = await readPage(last.messages[0]!.id);
        messages.push(...last.messages);
      }
      if (!isCurrent()) return false;

      const before = get();
      const [oldest] = before.messages;
      const isPartOfShown = oldest && last.messages[0] && last.messages[0].id > oldest.id;
      set({
        card,
        messages: mergeRoleplayMessages(before.messages, messages),
        hasOlder: isPartOfShown ? before.hasOlder : last.hasOlder,
        imageRunning: newest.imageRunning,
        draftRunning: newest.draftRunning,
        initialReady: true,
        loadError: "",
        takenLine: before.takenLine === knownLine ? undefined : before.takenLine,
      });
      failures = 0;
      // The finished picture may belong to an older message.
      if (!readsAll && before.imageRunning && !newest.imageRunning) void refreshConversation();
    } catch (failure) {
      if (!isCurrent()) return false;
      if (ConnectError.from(failure).code === Code.NotFound) set({ ...untouched, isGone: true });
      else loadFailed(failure);
      return false;
    }
    await onRead(isCurrent).catch(loadFailed);
    return true;
  }

  function loadFailed(failure: unknown): void {
    failures++;
    set({ loadError: companionRPCErrorMessage(failure, "roleplay.loadFailed") });
  }

  return {
    refreshConversation,

    async older(): Promise<void> {
      const { hasOlder, messages } = get();
      if (isLoadingOlder || !hasOlder || !messages[0]) return;
      isLoadingOlder = true;
      const [requests, mine] = [refreshRequests, version];
      try {
        const page = await readPage(messages[0].id);
        if (!holds() || mine !== version) return;
        set({ messages: mergeRoleplayMessages(get().messages, page.messages, false), hasOlder: page.hasOlder });
        // The refresh during this call didn't cover the older messages that have just been loaded.
        if (requests !== refreshRequests) void refreshConversation();
      } catch (failure) {
        if (holds()) story.tellFailure(failure, "roleplay.loadFailed");
      } finally {
        isLoadingOlder = false;
      }
    },

    /** Shows what the server has made of a message. */
    replaceMessage(message: RoleplayMessage): void {
      version++;
      set({ messages: mergeRoleplayMessages(get().messages, [message]) });
    },

    /** Follows the chat while its screen is in front. */
    show() {
      story.isShown = true;
      void refreshConversation();
      return () => {
        story.isShown = false;
        clock.clearTimeout(timer);
      };
    },
  };
}

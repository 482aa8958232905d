import { Code, ConnectError } from "@connectrpc/connect";
import { focusManager, notifyManager, QueryClient, type QueryKey } from "@tanstack/react-query";
import { create } from "zustand";
import type { CompanionClient } from "@/core/rpc/client";
import { isUnanswered } from "@/core/rpc/failureTexts";
import { appState } from "@/platform/appState";
import { session, sessionStore } from "../state";
import { askServer } from "./askServer";

/*
 * What only the server knows. Each answer is held under the user's id and a key, which begins with the server's own name
 * for what it is about: ["wallet", "balance"]. Once the server tells that "wallet" has changed, `serverChanged("wallet")`
 * makes everything on the screen that belongs to it ask again, and everything else when it is next looked at.
 */
export const serverData = new QueryClient({
  defaultOptions: {
    queries: {
      // A page tells why it has nothing to show, and goes on asking, ever more rarely. What the server refuses stays so.
      retry: (_, failure) => isUnanswered(failure),
      retryDelay: (failures) => Math.min(3_000 * 2 ** failures, 60_000),
      // The browser's word for it: a phone has none, and the live connection tells by `serverChanged`.
      networkMode: "always",
      refetchOnReconnect: false,
      refetchOnWindowFocus: false,
      // Until the user leaves.
      gcTime: Infinity,
    },
  },
});

// What has come shows at once, and not a timer later.
notifyManager.setScheduler(queueMicrotask);
focusManager.setEventListener((setFocused) => appState.subscribe(setFocused));

// Ends what is on its way, too: nothing of one user's ever reaches the next.
sessionStore.subscribe(({ userId }, before) => {
  if (userId !== before.userId) serverData.clear();
});

export const keyOf = (...key: readonly unknown[]): QueryKey => [session().userId, ...key];

export const answerTo =
  <Data>(load: (client: CompanionClient) => Promise<Data>) =>
  async (): Promise<Data> => {
    const answer = await askServer(load);
    if (answer.kind === "answered") return answer.data;
    throw answer.kind === "failed" ? answer.failure : new ConnectError("session_ended", Code.Aborted);
  };

const changes = create<Partial<Record<string, number>>>()(() => ({}));

/** Another number after each change, for what isn't held here: conversations, and others with a store of their own. */
export const useServerChanges = (topic: string): number =>
  changes(({ [topic]: own = 0, "": ofEverything = 0 }) => own + ofEverything);

/** For stores, which draw nothing. */
export function onServerChanged(topic: string, listener: () => void): void {
  changes.subscribe((now, before) => {
    if (now[topic] !== before[topic] || now[""] !== before[""]) listener();
  });
}

/** What is known of this is out of date, and so is an answer that is on its way. Without a topic: everything. */
export function serverChanged(...topic: string[]): void {
  const queryKey = keyOf(...topic);
  notifyManager.batch(() => {
    // By itself, a first load would go on, and its answer count as new. What is kept as it is isn't asked for again.
    void serverData.cancelQueries({ queryKey, predicate: (query) => !query.isStatic() });
    void serverData.invalidateQueries({ queryKey });
  });
  const name = topic[0] ?? "";
  changes.setState(({ [name]: count = 0 }) => ({ [name]: count + 1 }));
}

/** Resolves once the server has answered, or the first try has failed: others may follow for as long as it is silent. */
export function firstOutcome(queryKey: QueryKey): Promise<void> {
  const isOpen = () => {
    const state = serverData.getQueryState(queryKey);
    return state !== undefined && state.fetchStatus !== "idle" && state.fetchFailureCount === 0;
  };
  return new Promise((resolve) => {
    const stop = serverData.getQueryCache().subscribe(() => {
      if (isOpen()) return;
      stop();
      resolve();
    });
  });
}

/** Shows what the user has just changed. What is on its way was asked for before that: it starts over. */
export function changeServerData<Data>(queryKey: QueryKey, update: (data: Data | undefined) => Data | undefined): void {
  const filter = { queryKey, exact: true };
  const isAsking = serverData.isFetching(filter) > 0;
  notifyManager.batch(() => {
    void serverData.cancelQueries(filter);
    serverData.setQueryData<Data>(queryKey, update);
    if (isAsking) void serverData.invalidateQueries(filter);
  });
}

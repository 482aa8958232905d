import { Code, ConnectError } from "@connectrpc/connect";
import { focusManager, notifyManager, QueryClient, type QueryKey } from "@tanstack/react-query";
import { create } from "zustand";
import type { CompanionClient } from "@/core/rpc/client";
import { isUnanswered } from "@/core/rpc/failureTexts";
import { appState } from "@/platform/appState";
import { session, sessionStore } from "../state";
import { askServer } from "./askServer";

/*
 * Holds data that the device doesn't mirror. Each answer is stored under the user's id and a key, which begins with the
 * server's own name for the topic: ["wallet", "balance"]. Once the server reports that "wallet" has changed,
 * `serverChanged("wallet")` reloads all of its data that is on the screen, and the rest when a page next shows it.
 */
export const serverData = new QueryClient({
  defaultOptions: {
    queries: {
      // Calls without an answer are repeated at growing intervals while the page shows the failure. A refusal is final.
      retry: (_, failure) => isUnanswered(failure),
      retryDelay: (failures) => Math.min(3_000 * 2 ** failures, 60_000),
      // By default the library waits for a browser's online events, which a phone doesn't have. Here the live
      // connection reports changes, by `serverChanged`.
      networkMode: "always",
      refetchOnReconnect: false,
      refetchOnWindowFocus: false,
      // Answers are kept until the user changes.
      gcTime: Infinity,
    },
  },
});

// Shows answers at once; by default the library waits for a timer first.
notifyManager.setScheduler(queueMicrotask);
focusManager.setEventListener((setFocused) => appState.subscribe(setFocused));

// This also ends running calls, so that no data of one user ever reaches the next.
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

/** A number that changes whenever the server reports a change, for data that isn't held here, such as conversations. */
export const useServerChanges = (topic: string): number =>
  changes(({ [topic]: own = 0, "": ofEverything = 0 }) => own + ofEverything);

/** The same for stores, which can't use hooks. */
export function onServerChanged(topic: string, listener: () => void): void {
  changes.subscribe((now, before) => {
    if (now[topic] !== before[topic] || now[""] !== before[""]) listener();
  });
}

/** Marks the data about a topic as outdated, including answers that are on their way. Without a topic: all data. */
export function serverChanged(...topic: string[]): void {
  const queryKey = keyOf(...topic);
  notifyManager.batch(() => {
    // Without this, a running first load would go on and its outdated answer would count as new. Static data is never
    // loaded again, so its load isn't cancelled.
    void serverData.cancelQueries({ queryKey, predicate: (query) => !query.isStatic() });
    void serverData.invalidateQueries({ queryKey });
  });
  const name = topic[0] ?? "";
  changes.setState(({ [name]: count = 0 }) => ({ [name]: count + 1 }));
}

/**
 * Resolves once the server has answered or the first try has failed. Without an answer, more tries follow after that.
 */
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

/** Shows the user's change at once. A load that is already running began before the change, so it starts over. */
export function changeServerData<Data>(queryKey: QueryKey, update: (data: Data | undefined) => Data | undefined): void {
  const filter = { queryKey, exact: true };
  const isAsking = serverData.isFetching(filter) > 0;
  notifyManager.batch(() => {
    void serverData.cancelQueries(filter);
    serverData.setQueryData<Data>(queryKey, update);
    if (isAsking) void serverData.invalidateQueries(filter);
  });
}

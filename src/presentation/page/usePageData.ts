import { useCallback, useEffect, useRef, useState } from "react";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage, isUnanswered } from "@/core/rpc/failureTexts";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { systemClock } from "@/platform/clock";
import { askServer } from "@/session/askServer";
import { useAppStore } from "@/session/store";
import { useInFront } from "./useInFront";

/*
 * What a page shows that only the server knows.
 *
 *   const friends = usePageData({ load: (client) => client.listSocialFriends({}), failureKey: "social.failed" });
 *
 *   if (!friends.data) return friends.failure ? <Retry text={friends.failure} onPress={friends.reload} /> : <Spinner />;
 *   …
 *   <AppFeedback {...friends.toast} />
 *
 * It asks whenever the page comes to the front, the app returns to the foreground, `signal` changes, or the connection
 * is back after a failure. A page that got no answer and has nothing to show goes on asking, ever more rarely. The
 * newest load wins; one whose session has ended stays silent. `data` is the last good answer and stays while a newer
 * load runs or fails. `failure` tells how the last load ended, for as long as that is so; `toast` is its passing
 * announcement. Lists that come in pages: see usePagedData.
 */

export interface PageQuestion<Data> {
  load(client: CompanionClient): Promise<Data>;
  /** What the user reads when the server gave no reason. */
  failureKey: string;
  /** Whom or what the page is about, such as an id: another value empties the page and asks anew. */
  about?: string;
  /** Each new value asks again: a store's version, a count. */
  signal?: unknown;
  /** False for long lists: who comes back from a row finds the list, and the place in it, as they left them. */
  refreshOnReturn?: boolean;
}

export interface PageData<Data> {
  data: Data | undefined;
  isLoading: boolean;
  /** Empty unless the last load failed. */
  failure: string;
  /** For `AppFeedback`. */
  toast: { message: string; onDismiss(): void };
  /** Never fails; resolves when this load has ended. */
  reload(): Promise<void>;
  /** Shows what the user has just changed. A load that is running began before the change, so it starts over. */
  change(update: (data: Data) => Data): void;
}

interface Shown<Data> {
  owner: string;
  data: Data | undefined;
  isLoading: boolean;
  failure: string;
  announced: string;
  /** How often in a row nobody has answered. */
  unanswered: number;
}

/** Twice as long after each further silence. */
const FIRST_PAUSE_MS = 3_000;
const LONGEST_PAUSE_MS = 60_000;

export function usePageData<Data>(question: PageQuestion<Data>): PageData<Data> {
  const { about = "", signal, refreshOnReturn = true } = question;
  const owner = `${useAppStore(({ userId }) => userId) ?? ""} ${about}`;
  const isSignedIn = useAppStore(({ accessToken }) => Boolean(accessToken));
  const isConnected = useCompanionRealtimeStore(({ connectionState }) => connectionState === "connected");
  const isInFront = useInFront();
  const nothing: Shown<Data> = { owner, data: undefined, isLoading: true, failure: "", announced: "", unanswered: 0 };
  const [latest, setLatest] = useState(nothing);
  const shown = latest.owner === owner ? latest : nothing;

  const asked = useRef(question);
  const newest = useRef<object>(undefined);
  useEffect(() => {
    asked.current = question;
  });
  useEffect(() => () => void (newest.current = undefined), [owner]);

  const ask = useCallback(
    async (isQuiet: boolean) => {
      const run = {};
      newest.current = run;
      const show = (change: (before: Shown<Data>) => Partial<Shown<Data>>) =>
        setLatest((current) => {
          const before =
            current.owner === owner ? current : { ...current, data: undefined, failure: "", unanswered: 0 };
          return { ...before, owner, announced: "", ...change(before) };
        });
      if (!isQuiet) show(() => ({ isLoading: true }));
      const { load, failureKey } = asked.current;
      const answer = await askServer(load);
      if (newest.current !== run || answer.kind === "ended") return;
      newest.current = undefined;
      if (answer.kind === "answered") {
        return show(() => ({ data: answer.data, failure: "", unanswered: 0, isLoading: false }));
      }
      const failure = companionRPCErrorMessage(answer.failure, failureKey);
      show(({ announced, unanswered }) => ({
        failure,
        announced: isQuiet ? announced : failure,
        unanswered: isUnanswered(answer.failure) ? unanswered + 1 : 0,
        isLoading: false,
      }));
    },
    [owner],
  );
  const reload = useCallback(() => ask(false), [ask]);

  const held = useRef({ isGood: false, hasFailed: false, signal });
  useEffect(() => {
    const isGood = shown.data !== undefined && shown.failure === "";
    held.current = { ...held.current, isGood, hasFailed: shown.failure !== "" };
  });
  useEffect(() => {
    if (!isInFront) return;
    const isKept = !refreshOnReturn && held.current.isGood && Object.is(held.current.signal, signal);
    held.current.signal = signal;
    if (!isKept) void reload();
  }, [isInFront, isSignedIn, refreshOnReturn, signal, reload]);
  useEffect(() => {
    if (isConnected && held.current.hasFailed) void reload();
  }, [isConnected, reload]);
  // The live connection may outlast a short outage: then nothing tells that the way is free again.
  const silences = isInFront && isConnected && !shown.isLoading ? shown.unanswered : 0;
  useEffect(() => {
    if (silences === 0) return;
    const pause = Math.min(FIRST_PAUSE_MS * 2 ** (silences - 1), LONGEST_PAUSE_MS);
    const timer = systemClock.setTimeout(() => void ask(true), pause);
    return () => systemClock.clearTimeout(timer);
  }, [silences, ask]);

  return {
    data: shown.data,
    isLoading: shown.isLoading,
    failure: shown.failure,
    toast: {
      message: shown.announced,
      onDismiss: () => setLatest((current) => ({ ...current, announced: "" })),
    },
    reload,
    change: useCallback(
      (update) => {
        setLatest((current) =>
          current.owner === owner && current.data !== undefined ? { ...current, data: update(current.data) } : current,
        );
        if (newest.current) void reload();
      },
      [owner, reload],
    ),
  };
}

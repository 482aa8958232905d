import { fromJsonString, toJsonString } from "@bufbuild/protobuf";
import { create } from "zustand";
import { tellFailure } from "@/core/feedback/tellFailure";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import {
  AccountGrowthSchema,
  type AccountGrowth,
  type BeingAppearance,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { keyValue } from "@/platform/keyValue";
import { askServer } from "../server/askServer";
import { onServerChanged } from "../server/serverData";

interface GrowthState {
  userId: string;
  accessToken: string;
  /** The latest state from the server, possibly stored before this start of the app; null until there is one. */
  state: AccountGrowth | null;
  loading: boolean;
  /** Why the last refresh failed; empty when it didn't. */
  error: string;
  /** Rises with every state accepted from the server, so that subscribers notice a new one. */
  revision: number;
  /** Forgets everything when the user changes; a renewed token of the same user changes nothing else. */
  setSession(userId: string, accessToken: string): void;
  /** Never fails; resolves when the running refresh has ended. */
  refresh(): Promise<void>;
  /** Treats the held state and any answer on its way as outdated, and asks the server again. */
  invalidate(): void;
  /** For calls that change growth and answer with all of it. Resolves to whether the change went through. */
  mutate(operation: (client: CompanionClient) => Promise<AccountGrowth>): Promise<boolean>;
}

/** The device stores the latest state, so that chats show at once what their beings wear, and don't change later. */
const storageKey = (userId: string) => `ostrel.growth.${userId}`;
const ignore = () => undefined;

const nothing = { state: null, loading: false, error: "", revision: 0 };

/** The account's growth: the server computes it, every change answers with the whole state. */
export const useGrowthStore = create<GrowthState>()((set, get) => {
  /** Rises when the user changes, so that answers to an earlier user's calls are ignored. */
  let session = 0;
  /** Rises with each change, because an answer to a request from before the change is outdated. */
  let change = 0;
  /** The user's latest change. Only its failure is shown: the result of an earlier one no longer matters. */
  let latestOperation: unknown;
  let flight: Promise<void> | undefined;
  /** True when a refresh was requested during a fetch: one more fetch follows, however many requests there were. */
  let isOwed = false;

  function accept(state: AccountGrowth): void {
    set({ state, error: "", revision: get().revision + 1 });
    keyValue.set(storageKey(get().userId), toJsonString(AccountGrowthSchema, state)).catch(ignore);
  }

  async function recall(userId: string, mine: number): Promise<void> {
    const stored = await keyValue.get(storageKey(userId));
    if (!stored || mine !== session || get().state) return;
    set({ state: fromJsonString(AccountGrowthSchema, stored, { ignoreUnknownFields: true }) });
  }

  async function fetchUntilCurrent(mine: number): Promise<void> {
    do {
      isOwed = false;
      const began = change;
      const answer = await askServer((client) => client.getAccountGrowth({}));
      if (mine !== session) return;
      if (answer.kind === "ended") break;
      if (began !== change) isOwed = true;
      else if (answer.kind === "answered") accept(answer.data);
      else set({ error: companionRPCErrorMessage(answer.failure, "growth.failed") });
    } while (isOwed);
    flight = undefined;
    set({ loading: false });
  }

  return {
    userId: "",
    accessToken: "",
    ...nothing,
    setSession(userId, accessToken) {
      if (userId === get().userId) {
        if (accessToken !== get().accessToken) set({ accessToken });
        return;
      }
      session++;
      change++;
      flight = undefined;
      isOwed = false;
      if (get().userId) keyValue.remove(storageKey(get().userId)).catch(ignore);
      set({ userId, accessToken, ...nothing });
      if (userId) recall(userId, session).catch(ignore);
    },
    refresh() {
      if (!get().userId) return Promise.resolve();
      if (flight) {
        isOwed = true;
        return flight;
      }
      set({ loading: true });
      flight = fetchUntilCurrent(session);
      return flight;
    },
    invalidate() {
      change++;
      void get().refresh();
    },
    async mutate(operation) {
      const mine = session;
      const began = ++change;
      latestOperation = operation;
      const answer = await askServer(operation);
      if (mine !== session || answer.kind === "ended") return false;
      if (answer.kind === "failed") {
        if (latestOperation === operation) tellFailure(answer.failure, "growth.failed");
        return false;
      }
      const isNewest = began === change;
      if (isNewest) accept(answer.data);
      // Another change or a fetch overlapped with this change. Only a new fetch is sure to have the latest state.
      if (!isNewest || flight) void get().refresh();
      return true;
    },
  };
});

onServerChanged("growth", () => useGrowthStore.getState().invalidate());

/** Whether the user has reached a level that hasn't been announced to them yet. */
export const hasUnseenLevel = (state: AccountGrowth | null): boolean =>
  Boolean(state?.enrolled && state.level > state.seenUpgradeLevel);

/** What a being wears; undefined when nothing. */
export function useGrowthAppearance(beingId?: string): BeingAppearance | undefined {
  return useGrowthStore(({ state }) => state?.beingAppearances.find((appearance) => appearance.beingId === beingId));
}

export function getAvailableGrowthAssetKeys(state: AccountGrowth | null): string[] {
  return state?.availableAssetKeys.length ? state.availableAssetKeys : (state?.ownedAssetKeys ?? []);
}

import { obeyFaults } from "./faults";
import type { UpdateOffer, UpdateProgress, Updates } from "./updates.types";

type Call = "check" | "fetch" | "reload" | "releaseReloadScreen";

let progress: UpdateProgress = { pending: undefined, isDownloading: false, progress: 0 };
const listeners = new Set<() => void>();

/** What the service answers and was asked; tests import it from "@/platform/updates.node". */
export const updateService = {
  calls: [] as Call[],
  headers: null as Record<string, string> | null,
  offer: undefined as UpdateOffer | undefined,
  setProgress(change: Partial<UpdateProgress>): void {
    progress = { ...progress, ...change };
    listeners.forEach((listener) => listener());
  },
};

export const updates: Updates = {
  isEnabled: false,
  isEmbeddedLaunch: true,
  updateId: null,
  channel: null,
  runtimeVersion: "1.0.0",
  createdAt: null,
  manifest: {},
  progress: () => progress,
  subscribe(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  setRequestHeaders: (headers) => void (updateService.headers = headers),
  ...obeyFaults("updates", {
    async check() {
      updateService.calls.push("check");
      return updateService.offer;
    },
    async fetch() {
      updateService.calls.push("fetch");
      return updateService.offer;
    },
    reload: async () => void updateService.calls.push("reload"),
    releaseReloadScreen: async () => void updateService.calls.push("releaseReloadScreen"),
  }),
};

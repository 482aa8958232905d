import type { UpdateProgress, Updates } from "./updates.types";

declare global {
  /** Set before the app loads, by tests that walk through an update. */
  var ostrelUpdates: Partial<Updates> | undefined;
}

const idle: UpdateProgress = { pending: undefined, isDownloading: false, progress: 0 };

/** A browser loads the newest code by itself. */
export const updates: Updates = {
  isEnabled: false,
  isEmbeddedLaunch: true,
  updateId: null,
  channel: null,
  runtimeVersion: null,
  createdAt: null,
  manifest: {},
  progress: () => idle,
  subscribe: () => () => undefined,
  setRequestHeaders: () => undefined,
  check: async () => undefined,
  fetch: async () => undefined,
  reload: async () => location.reload(),
  releaseReloadScreen: async () => undefined,
  ...globalThis.ostrelUpdates,
};

import * as Service from "expo-updates";
import type { UpdateOffer, UpdateProgress, Updates } from "./updates.types";

export type * from "./updates.types";

type Answer = { manifest: unknown; isRollBackToEmbedded: boolean };

function offerOf({ manifest, isRollBackToEmbedded }: Answer): UpdateOffer | undefined {
  if (isRollBackToEmbedded) return { kind: "rollback" };
  return manifest ? { kind: "new", manifest } : undefined;
}

function progressOf(context: Service.UpdatesNativeStateMachineContext): UpdateProgress {
  const { isUpdatePending, downloadedManifest, isDownloading, downloadProgress } = context;
  const answer = { manifest: downloadedManifest, isRollBackToEmbedded: !downloadedManifest };
  return {
    pending: isUpdatePending ? offerOf(answer) : undefined,
    isDownloading,
    progress: downloadProgress,
  };
}

let progress = progressOf(Service.latestContext);
const listeners = new Set<() => void>();
Service.addUpdatesStateChangeListener(({ context }) => {
  progress = progressOf(context);
  listeners.forEach((listener) => listener());
});

export const updates: Updates = {
  isEnabled: Service.isEnabled,
  isEmbeddedLaunch: Service.isEmbeddedLaunch,
  updateId: Service.updateId,
  channel: Service.channel,
  runtimeVersion: Service.runtimeVersion,
  createdAt: Service.createdAt,
  manifest: Service.manifest,

  progress: () => progress,
  subscribe(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  setRequestHeaders: (headers) => Service.setUpdateRequestHeadersOverride(headers),
  check: async () => offerOf(await Service.checkForUpdateAsync()),
  fetch: async () => offerOf(await Service.fetchUpdateAsync()),
  reload: ({ backgroundColor, spinnerColor }) =>
    Service.reloadAsync({
      reloadScreenOptions: { backgroundColor, fade: true, spinner: { enabled: true, color: spinnerColor } },
    }),
  releaseReloadScreen: () => Service.hideReloadScreen(),
};

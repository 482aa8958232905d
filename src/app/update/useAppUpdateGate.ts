import { useEffect, useRef, useState, useSyncExternalStore } from "react";
import { withOTASelection } from "@/core/update/otaSelection";
import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";
import { device } from "@/platform/device";
import { exitApp } from "@/platform/exitApp";
import { updates } from "@/platform/updates";
import { whileRunning } from "@/skins/workspace/runningCode";
import { useTheme } from "@/slots/theme";
import { getDownloadPlan } from "./downloadPlan";
import { UpdateGate, type UpdateRecord } from "./updateGate";
import { useDownloadMetrics, useUpdateProgress, type DownloadMetrics } from "./useDownloadMetrics";

export interface AppUpdateGate extends UpdateRecord {
  /** 0 to 1. */
  downloadProgress: number;
  downloadMetrics: DownloadMetrics;
  retryUpdate(): void;
  /** Looks for an update and installs it, on the user's word. */
  applyUpdate(): void;
  confirmDownload(): void;
  /** The user declines: the app closes, and asks again at its next start. */
  deferDownload(): void;
}

/** Handles over-the-air updates for the whole app. Only the root uses this. */
export function useAppUpdateGate(): AppUpdateGate {
  const { ready, colors } = useTheme();
  const shown = useRef(colors);
  useEffect(() => {
    shown.current = colors;
  });
  const [gate] = useState(
    () =>
      new UpdateGate({
        service: { ...updates, reload: (screen) => whileRunning([], () => updates.reload(screen)) },
        clock: systemClock,
        buildConfig: device.buildConfig,
        screen: () => ({ backgroundColor: shown.current.surface, spinnerColor: shown.current.accent }),
        planDownload: getDownloadPlan,
        withSelection: withOTASelection,
        exitApp,
      }),
  );
  useEffect(() => {
    // The screen of a restart needs the theme's colours.
    if (!ready) return;
    gate.start(appState.isActive());
    const stopFollowingApp = appState.subscribe((active) => gate.setAppActive(active));
    return () => {
      stopFollowingApp();
      gate.stop();
    };
  }, [gate, ready]);

  const record = useSyncExternalStore(gate.subscribe, () => gate.record);
  const progress = useUpdateProgress();
  const isDownloading = record.updateStage === "downloading" && !record.error;
  const downloadMetrics = useDownloadMetrics(progress, isDownloading);
  const share = Math.min(1, Math.max(0, progress.progress || 0));
  const { retryUpdate, applyUpdate, confirmDownload, deferDownload } = gate;
  return {
    ...record,
    downloadProgress: record.updateStage === "applying" ? 1 : record.updateStage === "downloading" ? share : 0,
    downloadMetrics,
    retryUpdate,
    applyUpdate,
    confirmDownload,
    deferDownload,
  };
}

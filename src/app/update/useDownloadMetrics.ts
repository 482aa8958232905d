import { useEffect, useState, useSyncExternalStore } from "react";
import { systemClock } from "@/platform/clock";
import { updates, type UpdateProgress } from "@/platform/updates";

const SAMPLE_EVERY_MS = 1_000;
const SAMPLES = 4;

export interface DownloadMetrics {
  downloadedBytes: number | undefined;
  totalBytes: number | undefined;
  bytesPerSecond: number | undefined;
}

const known = (count: number | undefined) => (Number.isFinite(count) ? Math.max(0, count!) : undefined);
/** Services write a total that they don't know as a negative one. */
const isTotal = (count: number | undefined) => Number.isFinite(count) && count! >= 0;

/** How far the download is, and how fast over the last seconds, where the update service counts bytes. */
export function useDownloadMetrics(progress: UpdateProgress, active: boolean): DownloadMetrics {
  const downloadedBytes = known(progress.downloadedBytes);
  const isSampling = active && progress.isDownloading && downloadedBytes !== undefined;
  const [bytesPerSecond, setSpeed] = useState<number>();
  useEffect(() => {
    if (!isSampling) return;
    let samples: { at: number; bytes: number }[] = [];
    const sample = () => {
      const next = { at: systemClock.now(), bytes: known(updates.progress().downloadedBytes) ?? 0 };
      samples = next.bytes < (samples.at(-1)?.bytes ?? 0) ? [next] : [...samples, next].slice(-SAMPLES);
      const [oldest] = samples;
      const elapsed = next.at - oldest!.at;
      setSpeed(elapsed > 0 ? Math.max(0, ((next.bytes - oldest!.bytes) * 1_000) / elapsed) : undefined);
    };
    sample();
    const timer = systemClock.setInterval(sample, SAMPLE_EVERY_MS);
    return () => {
      systemClock.clearInterval(timer);
      setSpeed(undefined);
    };
  }, [isSampling]);
  return {
    downloadedBytes,
    totalBytes: downloadedBytes !== undefined && isTotal(progress.totalBytes) ? progress.totalBytes : undefined,
    bytesPerSecond,
  };
}

export const useUpdateProgress = () => useSyncExternalStore(updates.subscribe, updates.progress);

import { useCallback, useEffect, useState, useSyncExternalStore } from "react";
import type { LocalAsset, VersionAsset, VersionAssets } from "./versionAssets";

type VersionAssetState =
  | { status: "ready"; local: LocalAsset }
  | { status: "unready"; phase: "idle" | "loading" }
  | { status: "unready"; phase: "failed"; error: unknown };

type Attempt = { client: VersionAssets; key: string; state: VersionAssetState };

/** Follows one published file, and fetches it while `active`. */
export function useVersionAsset(client: VersionAssets, asset: VersionAsset, active: boolean) {
  const { sha256 } = asset;
  const [retries, setRetries] = useState(0);
  const [attempt, setAttempt] = useState<Attempt>();
  const local = useSyncExternalStore(client.subscribe, () => client.getSnapshot(asset));
  const key = `${sha256}:${retries}`;

  useEffect(() => {
    if (!active || local) return;
    const controller = new AbortController();
    const { signal } = controller;
    setAttempt({ client, key, state: { status: "unready", phase: "loading" } });
    client.ensure(asset, signal).catch((error: unknown) => {
      if (!signal.aborted) setAttempt({ client, key, state: { status: "unready", phase: "failed", error } });
    });
    return () => controller.abort();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the key names the asset
  }, [client, key, active, local]);

  const retry = useCallback(() => {
    client.invalidate(asset);
    setRetries((count) => count + 1);
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [client, sha256]);

  const isCurrent = attempt?.client === client && attempt.key === key;
  const state: VersionAssetState = local
    ? { status: "ready", local }
    : isCurrent
      ? attempt.state
      : { status: "unready", phase: "idle" };
  return { state, retry };
}

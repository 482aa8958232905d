import { isRecord, parseJson } from "@/core/shared/json";
import { env } from "@/platform/env";
import { keyValue } from "@/platform/keyValue";
import { updates } from "@/platform/updates";

/** What the update service is asked for. */
export interface OTASelection {
  debug: boolean;
  /** Of the debug channel; undefined means the newest. */
  version: number | undefined;
  /** The running code comes from another channel, so its version can't be compared with those of the chosen channel. */
  channelChanged: boolean;
}

const KEY = "ostrel_debug_ota";
let chosen: { enabled: boolean; version?: number } = { enabled: false };

const restored = keyValue
  .get(KEY)
  .then((text) => {
    if (!isDebugOTAChannelSupported()) return;
    const stored = parseJson(text);
    const { enabled, version } = isRecord(stored) ? stored : {};
    // The update service stores these headers itself. They may still be those of a choice that the app failed to store.
    select({ enabled: enabled === true, version: Number.isSafeInteger(version) ? (version as number) : undefined });
  })
  // Without a readable choice the app stays on the release channel.
  .catch(() => undefined);

function select(next: typeof chosen): void {
  const { enabled, version } = next;
  const headers = {
    "expo-channel-name": env.debugUpdateChannel,
    "ostrel-ota-version": version === undefined ? "" : String(version),
  };
  updates.setRequestHeaders(enabled ? headers : null);
  chosen = next;
}

function choose(next: typeof chosen): void {
  select(next);
  void keyValue.set(KEY, JSON.stringify(next)).catch(() => undefined);
}

export const isDebugOTAChannelSupported = () => updates.isEnabled && env.debugUpdateChannel !== "";
export const isDebugOTAEnabled = () => chosen.enabled;
export const getDebugOTAVersion = () => chosen.version;
export const setDebugOTAEnabled = (enabled: boolean) => choose({ enabled });
export const setDebugOTAVersion = (version: number | undefined) => choose({ enabled: chosen.enabled, version });

/** Runs checks and downloads with what was chosen last. */
export async function withOTASelection<Result>(work: (selection: OTASelection) => Promise<Result>): Promise<Result> {
  await restored;
  const { enabled: debug, version } = chosen;
  return work({ debug, version, channelChanged: debug && updates.channel !== env.debugUpdateChannel });
}

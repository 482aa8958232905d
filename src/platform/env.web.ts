import type { Environment } from "./env.types";

declare global {
  /** Set before the app loads: one browser build then serves tests that each have a server of their own. */
  var ostrelEnvironment: Partial<Environment> | undefined;
}

export const env: Environment = {
  apiBaseUrl: process.env.EXPO_PUBLIC_OSTREL_API_URL ?? "",
  webSocketUrl: process.env.EXPO_PUBLIC_OSTREL_WS_URL ?? "",
  webOrigin: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN ?? "",
  domesticWebOrigin: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN_CN ?? "",
  updateAssetHosts: (process.env.EXPO_PUBLIC_OSTREL_UPDATE_ASSET_HOSTS ?? "").split(",").filter(Boolean),
  debugUpdateChannel: process.env.EXPO_PUBLIC_OSTREL_DEBUG_CHANNEL ?? "",
  developmentHosts: [],
  ...globalThis.ostrelEnvironment,
};

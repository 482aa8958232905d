import type { Environment } from "./env.types";

/**
 * The same on the phone and in the browser. The bundler replaces these names by their values, so each must be written
 * out in full.
 */
export const buildSettings: Omit<Environment, "developmentHosts"> = {
  apiBaseUrl: process.env.EXPO_PUBLIC_OSTREL_API_URL ?? "",
  webSocketUrl: process.env.EXPO_PUBLIC_OSTREL_WS_URL ?? "",
  webOrigin: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN ?? "",
  domesticWebOrigin: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN_CN ?? "",
  updateAssetHosts: (process.env.EXPO_PUBLIC_OSTREL_UPDATE_ASSET_HOSTS ?? "").split(",").filter(Boolean),
  debugUpdateChannel: process.env.EXPO_PUBLIC_OSTREL_DEBUG_CHANNEL ?? "",
};

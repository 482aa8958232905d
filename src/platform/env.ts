import Constants from "expo-constants";
import type { Environment } from "./env.types";

const hosts = [Constants.expoGoConfig?.debuggerHost, Constants.expoConfig?.hostUri];

// The whole names must stand here: the bundler puts the values in their place.
export const env: Environment = {
  apiBaseUrl: process.env.EXPO_PUBLIC_OSTREL_API_URL ?? "",
  webSocketUrl: process.env.EXPO_PUBLIC_OSTREL_WS_URL ?? "",
  webOrigin: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN ?? "",
  domesticWebOrigin: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN_CN ?? "",
  updateAssetHosts: (process.env.EXPO_PUBLIC_OSTREL_UPDATE_ASSET_HOSTS ?? "").split(",").filter(Boolean),
  debugUpdateChannel: process.env.EXPO_PUBLIC_OSTREL_DEBUG_CHANNEL ?? "",
  developmentHosts: hosts.filter((host) => host !== undefined),
};

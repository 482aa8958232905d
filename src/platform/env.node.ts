import type { Environment } from "./env.types";

// Read through a variable: the compiler would replace `process.env.…` by its value when it translates the file.
const settings = process.env;

export const env: Environment = {
  // Nothing listens on this port: a test that needs a server sets its own address.
  apiBaseUrl: settings.EXPO_PUBLIC_OSTREL_API_URL ?? "http://127.0.0.1:9",
  webSocketUrl: settings.EXPO_PUBLIC_OSTREL_WS_URL ?? "ws://127.0.0.1:9/ws",
  webOrigin: "https://ostrel.example",
  domesticWebOrigin: "https://cn.ostrel.example",
  updateAssetHosts: ["assets-1.test", "assets-2.test", "assets-3.test"],
  debugUpdateChannel: "debug",
  developmentHosts: [],
};

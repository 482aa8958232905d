import Constants from "expo-constants";
import { buildSettings } from "./env.build";
import type { Environment } from "./env.types";

const hosts = [Constants.expoGoConfig?.debuggerHost, Constants.expoConfig?.hostUri];

export const env: Environment = {
  ...buildSettings,
  developmentHosts: hosts.filter((host) => host !== undefined),
};

import { buildSettings } from "./env.build";
import type { Environment } from "./env.types";

declare global {
  /** Set before the app loads, so that tests with a server of their own can share one browser build. */
  var ostrelEnvironment: Partial<Environment> | undefined;
}

export const env: Environment = { ...buildSettings, developmentHosts: [], ...globalThis.ostrelEnvironment };

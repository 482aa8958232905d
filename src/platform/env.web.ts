import { buildSettings } from "./env.build";
import type { Environment } from "./env.types";

declare global {
  /** Set before the app loads: one browser build then serves tests that each have a server of their own. */
  var ostrelEnvironment: Partial<Environment> | undefined;
}

export const env: Environment = { ...buildSettings, developmentHosts: [], ...globalThis.ostrelEnvironment };

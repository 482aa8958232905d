/** Every call in order, for tests to read ("@/platform/splash.node"). */
export const splashCalls: ("hold" | "hide")[] = [];

export const splash = {
  hold: async (): Promise<void> => void splashCalls.push("hold"),
  hide: async (): Promise<void> => void splashCalls.push("hide"),
};

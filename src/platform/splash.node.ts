/**
 * Satisfies callers that await the splash screen, without showing or hiding anything.
 */
export const splash = {
  hold: async (): Promise<void> => undefined,
  hide: async (): Promise<void> => undefined,
};

/** What the root needs to know of an update under way. Without an update service every launch enters at once. */
export interface AppUpdateGate {
  hasEntered: boolean;
  /** An update covers the app. */
  blocking: boolean;
}

export function useAppUpdateGate(): AppUpdateGate {
  return { hasEntered: true, blocking: false };
}

/** Whether the app is in the foreground. */
export interface AppActivity {
  isActive(): boolean;
  /** Calls the listener on each change; returns what ends it. */
  subscribe(listener: (active: boolean) => void): () => void;
}

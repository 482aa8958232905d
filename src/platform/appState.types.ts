/** Whether the app is in the foreground. */
export interface AppActivity {
  isActive(): boolean;
  /** Calls the listener on each change; returns a function that unsubscribes it. */
  subscribe(listener: (active: boolean) => void): () => void;
}

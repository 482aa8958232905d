/** New code, or the return to the code in the installed package. Manifests are outside data: read them tolerantly. */
export type UpdateOffer = { kind: "new"; manifest: unknown } | { kind: "rollback" };

export interface UpdateProgress {
  /** Downloaded and waiting for a restart. */
  pending: UpdateOffer | undefined;
  isDownloading: boolean;
  /** 0 to 1. */
  progress: number;
  /** Left out by services that don't count bytes. */
  downloadedBytes?: number;
  totalBytes?: number;
}

/** The service that replaces the app's code over the air. */
export interface Updates {
  isEnabled: boolean;
  /** This launch runs the code that the installed package holds. */
  isEmbeddedLaunch: boolean;
  updateId: string | null;
  channel: string | null;
  runtimeVersion: string | null;
  createdAt: Date | null;
  manifest: unknown;

  /** The same object until something changes. */
  progress(): UpdateProgress;
  subscribe(listener: () => void): () => void;
  /** Replaces the build's own headers from the next check on; null restores them. */
  setRequestHeaders(headers: Record<string, string> | null): void;
  check(): Promise<UpdateOffer | undefined>;
  fetch(): Promise<UpdateOffer | undefined>;
  /** Restarts with the newest code. A plain screen covers the restart until `releaseReloadScreen` is called. */
  reload(screen: { backgroundColor: string; spinnerColor: string }): Promise<void>;
  releaseReloadScreen(): Promise<void>;
}

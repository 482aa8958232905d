/** New code, or the way back to the code that the installed package holds. Manifests are outside data: read tolerantly. */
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
  /** From the next check on, in place of the build's own; null brings those back. */
  setRequestHeaders(headers: Record<string, string> | null): void;
  check(): Promise<UpdateOffer | undefined>;
  fetch(): Promise<UpdateOffer | undefined>;
  /** Restarts into the newest code behind a plain screen, which stays until `releaseReloadScreen`. */
  reload(screen: { backgroundColor: string; spinnerColor: string }): Promise<void>;
  releaseReloadScreen(): Promise<void>;
}

import { create } from "zustand";

/** How far the server has come with a turn. */
export interface HippocampusProgress {
  beingId: string;
  requestId: string;
  stage: string;
}

interface HippocampusRuntime {
  /** Each new value means that what a page knows may be out of date. */
  revision: number;
  progress?: HippocampusProgress;
  invalidate(): void;
  setProgress(progress: HippocampusProgress): void;
}

/** What the live connection tells of all beings' memories. */
export const useHippocampusRuntime = create<HippocampusRuntime>()((set) => ({
  revision: 0,
  invalidate: () => set(({ revision }) => ({ revision: revision + 1, progress: undefined })),
  setProgress: (progress) => set({ progress }),
}));

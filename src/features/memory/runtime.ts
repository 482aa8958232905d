import { create } from "zustand";

/** How far the server has come with a turn. */
export interface HippocampusProgress {
  beingId: string;
  requestId: string;
  stage: string;
}

export const useHippocampusProgress = create<{ progress?: HippocampusProgress }>()(() => ({}));

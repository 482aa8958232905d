import { create, type StoreApi, type UseBoundStore } from "zustand";
import { sessionStore } from "@/session/state";

interface State {
  /** When the job began, by the device's clock. */
  since: number;
  isRunning: boolean;
  failure: string;
}

export interface Job {
  use: UseBoundStore<StoreApi<State>>;
  /** The job's pages that are in front: none or one. */
  pages: Set<object>;
}

const idle: State = { since: 0, isRunning: false, failure: "" };

/** Creates a job, which runs only once at a time. Its state is reset when the user changes. */
export function createJob(): Job {
  const use = create<State>()(() => idle);
  sessionStore.subscribe(({ userId }, before) => {
    if (userId !== before.userId) use.setState(idle);
  });
  return { use, pages: new Set() };
}

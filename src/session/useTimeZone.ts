import { sessionStore } from "./state";

/** The zone in which the user reads times. Every formatter takes "", which stands for an unknown one, for UTC. */
export const useTimeZone = () => sessionStore(({ me }) => me?.timeZone ?? "");

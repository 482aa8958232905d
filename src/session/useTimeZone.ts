import { sessionStore } from "./state";

/** The time zone of the user's profile; "" while it is unknown, which every formatter treats as UTC. */
export const useTimeZone = () => sessionStore(({ me }) => me?.timeZone ?? "");

import type { Feature } from "../../feature";
import { activities } from "./activities";
import { balance } from "./balance";
import { dailyCheckIn } from "./checkIn";
import { invitations } from "./invitations";

export const wallet: Feature = {
  calls: { ...balance.calls, ...dailyCheckIn.calls, ...invitations.calls, ...activities.calls },
};

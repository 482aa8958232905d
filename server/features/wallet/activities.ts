import type { Account } from "../../account";
import { keptWith, refusal, type Feature } from "../../feature";
import { hasSpent, moveResonance } from "./balance";

const FIRST_REPLY = "first-reply";
const REWARD = 50n;

const claimed = keptWith((_account: Account) => new Set<string>());

function statusOf(account: Account): string {
  if (claimed(account).has(FIRST_REPLY)) return "CLAIMED";
  return hasSpent(account) ? "CLAIMABLE" : "OPEN";
}

/** One activity: to have talked with a being. */
export const activities: Feature = {
  calls: {
    getActivityInfo: (_, { account }) => ({
      activities: [{ status: statusOf(account), activity: { activityId: FIRST_REPLY } }],
    }),
    claimActivityReward({ activityId }, { server, account }) {
      if (activityId !== FIRST_REPLY || statusOf(account) !== "CLAIMABLE") throw refusal("activity.notClaimable");
      claimed(account).add(activityId);
      moveResonance(server, account, REWARD, { source: "ACTIVITY" });
      return {};
    },
  },
};

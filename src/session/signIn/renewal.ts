import { onTokenRefused } from "@/core/rpc/client";
import { session, sessionStore } from "../state";
import { refreshAuthSession } from "./restore";

/** The tokens that newer ones have taken the place of: a call that still came with one goes out again with the newest. */
const outdated = new Set<string>();

sessionStore.subscribe((state, { accessToken }) => {
  if (accessToken && accessToken !== state.accessToken) outdated.add(accessToken);
});

/** A token can expire between two renewals, as on a phone that slept: the call that finds out needn't fail for it. */
onTokenRefused(async (refused) => {
  if (session().accessToken === refused) await refreshAuthSession();
  // A token that was never the session's own is part of a renewal under way, which must not wait for itself.
  return outdated.has(refused) ? session().accessToken : null;
});

import { onTokenRefused } from "@/core/rpc/client";
import { session, sessionStore } from "../state";
import { refreshAuthSession } from "./restore";

/** Tokens that newer ones have replaced. A call that was refused with one of them is repeated with the newest. */
const outdated = new Set<string>();

sessionStore.subscribe((state, { accessToken }) => {
  if (accessToken && accessToken !== state.accessToken) outdated.add(accessToken);
});

/**
 * A token can expire before it is renewed, for example while the phone slept. The refused call is then repeated with a
 * new token instead of failing.
 */
onTokenRefused(async (refused) => {
  if (session().accessToken === refused) await refreshAuthSession();
  // A token that was never the session's own comes from a renewal that is still running and must not wait for itself.
  return outdated.has(refused) ? session().accessToken : null;
});

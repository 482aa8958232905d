import { useEffect, useMemo } from "react";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useLocalBeingIdentities } from "@/data/projections/chats";
import { clearNotificationCount, useNotificationCounts } from "@/data/realtime/notificationCounts";
import { appState } from "@/platform/appState";
import { useScreenFocused } from "@/slots/seam";
import { usePhoneChatPreferences } from "./preferences";

/** Clears the count of `key` while the user looks at the screen that uses this hook. */
export function useObserveNotificationCount(key: string): void {
  const isFocused = useScreenFocused();
  useEffect(() => {
    if (!isFocused) return;
    const clearSeen = () => appState.isActive() && clearNotificationCount(key);
    clearSeen();
    // Subscribes here instead of using state, so that the screen isn't redrawn for every count.
    const stops = [appState.subscribe(clearSeen), useNotificationCounts.subscribe(clearSeen)];
    return () => stops.forEach((stop) => stop());
  }, [isFocused, key]);
}

/** Number of unseen phone messages by being, in the order of the list of beings. Always 0 for muted ones. */
export function useBeingNotificationCounts(): Map<string, number> {
  const beings = useLocalBeingIdentities();
  const counts = useNotificationCounts((state) => state.counts);
  const { ready, byBeing } = usePhoneChatPreferences();
  return useMemo(() => {
    const countOf = (id: string) => (ready && !byBeing[id]?.muted ? (counts[`being:${id}`] ?? 0) : 0);
    const listed = beings.filter((being) => being.sourceType !== "minor_mode");
    return new Map(listed.map(({ beingId }) => [beingId, countOf(beingId)]));
  }, [beings, counts, ready, byBeing]);
}

/** The phone's badge. */
export function usePhoneNotificationCount(): number {
  const beings = useBeingNotificationCounts();
  const counts = useNotificationCounts((state) => state.counts);
  const showsSocial = useClientSettings((state) => state.values.contact.showSocialEntry);
  const isSocial = (key: string) => key === "friend_requests" || key.startsWith("social:");
  const social = showsSocial ? Object.entries(counts).filter(([key]) => isSocial(key)) : [];
  return [...beings.values(), ...social.map(([, count]) => count)].reduce((sum, count) => sum + count, 0);
}

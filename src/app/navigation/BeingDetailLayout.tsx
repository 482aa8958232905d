/*
 * Puts the sticker and memory navigation providers around the stack, so the pages of one being
 * share them.
 */
import { PhoneStickerProvider } from "@/conversation/stickers";
import { beingRouteIdentities } from "@/core/navigation/routeIdentities";
import { useParameter } from "@/core/navigation/useParameter";
import { HippocampusNavigationProvider } from "@/features/memory/HippocampusNavigationProvider";
import { useAppStore } from "@/session/store";
import { AppStack } from "./AppStack";

/** Everything about one being: its own page, with those that it leads to above. */
export function BeingDetailLayout() {
  const beingId = useParameter("beingId");
  const userId = useAppStore((state) => state.userId);
  // The key mounts everything below afresh when the user or the being changes. The space keeps the
  // pairs apart: without it, user 1 with being 23 and user 12 with being 3 would both give "123".
  return (
    <PhoneStickerProvider key={`${userId} ${beingId}`} beingId={beingId}>
      <HippocampusNavigationProvider userId={userId} beingId={beingId}>
        <AppStack identities={beingRouteIdentities} />
      </HippocampusNavigationProvider>
    </PhoneStickerProvider>
  );
}

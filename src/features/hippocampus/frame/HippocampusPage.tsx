import { useAppStore } from "@/session/store";
import { HippocampusBeingPage } from "./HippocampusBeingPage";
import { useBeingName, useParameter } from "./parts";

export function HippocampusPage() {
  const beingId = useParameter("beingId");
  const userId = useAppStore((state) => state.userId);
  return <HippocampusBeingPage key={`${userId}:${beingId}`} beingId={beingId} name={useBeingName(beingId)} />;
}

import { useParameter } from "@/core/navigation/useParameter";
import { useAppStore } from "@/session/store";
import type { HippocampusTab } from "../hippocampus";
import { HippocampusBeingPage } from "./HippocampusBeingPage";
import { useBeingName } from "./parts";

export function HippocampusPage({ initialTab = "loom" }: { initialTab?: HippocampusTab }) {
  const beingId = useParameter("beingId");
  const userId = useAppStore((state) => state.userId);
  const name = useBeingName(beingId);
  return <HippocampusBeingPage key={`${userId}:${beingId}`} {...{ beingId, name, initialTab }} />;
}

export const PersonalityPage = () => <HippocampusPage initialTab="personality" />;

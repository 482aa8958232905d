import { useState } from "react";
import { isAssistant, useCanEditAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { isAllowedInMode } from "@/core/minorModeRule";
import { useParameter } from "@/core/navigation/useParameter";
import { useLocalBeingIdentities, type BeingIdentity } from "@/data/projections/chats";
import { useAppStore } from "@/session/store";
import { AssistantClosedPage } from "../AssistantClosedPage";
import { MessagePage } from "../MessagePage";
import { BeingForm } from "./BeingForm";

export function BeingDetailPage() {
  const beingId = useParameter("beingId");
  const userId = useAppStore((state) => state.userId);
  // The key gives another being, and another user, a new form.
  return <BeingDetail key={`${userId}:${beingId}`} beingId={beingId} />;
}

function BeingDetail({ beingId }: { beingId: string }) {
  const { t } = useTranslation();
  const beings = useLocalBeingIdentities();
  const being = useLastKnown(beings.find((one) => one.beingId === beingId));
  const minorMode = useAppStore((state) => state.me?.minorModeEnabled ?? false);
  const mayEditAssistant = useCanEditAssistant();

  const isForbidden = isAssistant(being) && (minorMode || !mayEditAssistant);
  const isHidden = being && !isAssistant(being) && !isAllowedInMode(being.sourceType, minorMode);
  if (isForbidden) return <AssistantClosedPage title={t("being.editTitle")} />;
  if (!being || isHidden) {
    // Every account has at least its assistant: without any being, the list hasn't been read yet.
    const message = beings.length > 0 ? t("errors.server.being.notFound") : "";
    return <MessagePage title={t("being.editTitle")} message={message} />;
  }
  return <BeingForm being={being} isGone={!beings.some((one) => one.beingId === beingId)} />;
}

/** A being deleted meanwhile stays readable, with whatever the user was writing. */
function useLastKnown(being: BeingIdentity | undefined): BeingIdentity | undefined {
  const [known, setKnown] = useState(being);
  if (being && being !== known) setKnown(being);
  return being ?? known;
}

import { isAssistant, useCanEditAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import { useLocalBeingIdentities } from "@/data/projections/chats";
import { useAppStore } from "@/session/store";
import { AssistantClosedPage } from "../AssistantClosedPage";
import { MessagePage } from "../MessagePage";
import { BeingSkillList } from "./BeingSkillList";

/** What a being does when something happens. */
export function BeingSkillsPage() {
  const { t } = useTranslation();
  const beingId = useParameter("beingId");
  const userId = useAppStore((state) => state.userId);
  const being = useLocalBeingIdentities().find((one) => one.beingId === beingId);
  const mayEditAssistant = useCanEditAssistant();
  if (being && (!isAssistant(being) || mayEditAssistant)) {
    return <BeingSkillList key={`${userId}:${beingId}`} beingId={beingId} />;
  }
  if (being) return <AssistantClosedPage title={t("beingSkills.title")} />;
  return <MessagePage title={t("beingSkills.title")} message={t("errors.server.being.notFound")} />;
}

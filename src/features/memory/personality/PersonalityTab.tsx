import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { GrowthTicket } from "@/core/rpc/gen/companion/v1/companion_pb";
import { modelDisplayName } from "@/core/shared/modelLabels";
import { useLocalModelCatalog } from "@/data/projections/modelCatalog";
import { useGrowthStore } from "@/session/account/growth";
import { useAvailableBeings } from "@/session/available";
import { ProductText } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";
import { useHippocampusPalette } from "../frame/palette";
import { useHippocampus } from "../HippocampusNavigationProvider";
import { PersonalityCard } from "./PersonalityCard";
import { PersonalityPosterSheet } from "./PersonalityPosterSheet";
import { QuestionnairePanel } from "./QuestionnairePanel";
import { AllQuestionnaires } from "./questionnaireParts";

const noTickets: GrowthTicket[] = [];

/** A being's personality. A test only begins after the user has agreed to its price. */
export function PersonalityTab({ beingId, name }: { beingId: string; name: string }) {
  const { t } = useTranslation();
  const palette = useHippocampusPalette();
  const { view, assess, sharePoster, closePoster, openQuestionnaire } = useHippocampus();
  const { data, questionnaireId, activeAction, message, messageTab, isSharing, posterUri } = view;
  // The type comes first; the other questionnaires lie behind it.
  const [isBrowsing, setBrowsing] = useState(questionnaireId !== "");
  const [isAsking, setAsking] = useState(false);
  const modelId = useAvailableBeings().find((being) => being.beingId === beingId)?.modelId;
  const model = useLocalModelCatalog().find(({ id }) => id === modelId);
  const tickets = useGrowthStore(({ state }) => state?.tickets ?? noTickets);
  const hasTicket = tickets.some(
    (ticket) => ticket.status === "available" || (ticket.status === "reserved" && ticket.beingId === beingId),
  );
  if (!data) return null;
  const { assessment, assessmentInputPrice: input, assessmentOutputPrice: output } = data;
  const hasPrice = [input, output].every((price) => Number(price) > 0);
  const shared = {
    name,
    palette,
    busy: activeAction !== "" || isSharing,
    assessing: activeAction === "assessment",
    canAssess: hasPrice,
    onAssess: () => setAsking(true),
  };
  const notice = (messageTab === "personality" && message) || (!isBrowsing && !hasPrice && t("questionnaire.unpriced"));
  return (
    <>
      {isBrowsing ? (
        <QuestionnairePanel
          {...shared}
          data={data}
          selected={questionnaireId}
          onSelect={openQuestionnaire}
          onShare={(run, ...choices) => void sharePoster(run, name, ...choices)}
          onMBTI={() => setBrowsing(false)}
        />
      ) : (
        <>
          {data.questionnaires.length > 0 && (
            <View className="w-full max-w-[680px] self-center px-5">
              <AllQuestionnaires palette={palette} onPress={() => setBrowsing(true)} />
            </View>
          )}
          <PersonalityCard
            {...shared}
            assessment={assessment}
            onShare={() => void sharePoster(assessment, name)}
            sharing={isSharing}
          />
        </>
      )}
      {notice && (
        <View className="px-6 pb-4">
          <ProductText role="caption" tone="danger" aria-live="polite" className="text-center">
            {notice}
          </ProductText>
        </View>
      )}
      <ConfirmDialog
        visible={isAsking}
        title={t("hippocampus.assessConfirmTitle")}
        message={t(hasTicket ? "questionnaire.ticketConfirm" : "questionnaire.paidConfirm", {
          model: modelDisplayName(model?.displayName ?? "", t),
          input,
          output,
        })}
        confirmLabel={t(hasTicket ? "questionnaire.startFree" : "questionnaire.start")}
        onCancel={() => setAsking(false)}
        onConfirm={() => {
          setAsking(false);
          void assess(!hasTicket);
        }}
      />
      <PersonalityPosterSheet visible={posterUri !== ""} uri={posterUri} onClose={closePoster} />
    </>
  );
}

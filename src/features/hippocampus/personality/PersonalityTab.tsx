import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { modelDisplayName } from "@/core/shared/modelLabels";
import { useLocalModelCatalog } from "@/data/projections/modelCatalog";
import { ProductText } from "@/presentation/kit";
import { ConfirmDialog } from "@/presentation/sheets";
import { useAvailableBeings } from "@/session/available";
import { useHippocampusPalette } from "../frame/palette";
import { useHippocampus } from "../HippocampusNavigationProvider";
import { PersonalityCard } from "./PersonalityCard";
import { PersonalityPosterSheet } from "./PersonalityPosterSheet";

/** Who a being is; nothing is asked, or paid for, before the user has agreed to the price. */
export function PersonalityTab({ beingId, name }: { beingId: string; name: string }) {
  const { t } = useTranslation();
  const palette = useHippocampusPalette();
  const { view, assess, sharePoster, closePoster } = useHippocampus();
  const { data, activeAction, message, isSharing, posterUri } = view;
  const [isAsking, setAsking] = useState(false);
  const modelId = useAvailableBeings().find((being) => being.beingId === beingId)?.modelId;
  const model = useLocalModelCatalog().find(({ id }) => id === modelId);
  const { assessment, assessmentInputPrice: input = "", assessmentOutputPrice: output = "" } = data ?? {};
  const hasPrice = [input, output].every((price) => Number(price) > 0);
  return (
    <>
      <PersonalityCard
        assessment={assessment}
        name={name}
        palette={palette}
        busy={activeAction !== "" || !hasPrice}
        assessing={activeAction === "assessment"}
        onAssess={() => setAsking(true)}
        onShare={() => void sharePoster(assessment, name)}
        sharing={isSharing}
      />
      {(message !== "" || !hasPrice) && (
        <View className="px-6 pb-4">
          <ProductText role="caption" tone="danger" aria-live="polite" className="text-center">
            {message || t("questionnaire.unpriced")}
          </ProductText>
        </View>
      )}
      <ConfirmDialog
        visible={isAsking}
        title={t("hippocampus.assessConfirmTitle")}
        message={t("questionnaire.paidConfirm", {
          model: modelDisplayName(model?.displayName ?? "", t),
          input,
          output,
        })}
        confirmLabel={t("questionnaire.start")}
        onCancel={() => setAsking(false)}
        onConfirm={() => {
          setAsking(false);
          void assess(true);
        }}
      />
      <PersonalityPosterSheet visible={posterUri !== ""} uri={posterUri} onClose={closePoster} />
    </>
  );
}

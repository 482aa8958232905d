import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { QuestionnaireResult } from "@/core/rpc/gen/companion/v1/companion_pb";
import { formatInZone } from "@/core/shared/zonedDates";
import { useTimeZone } from "@/session/useTimeZone";
import { ChoiceMark, ProductText } from "@/ui/kit";
import { useTitleFont, type HippocampusPalette } from "../frame/palette";
import { answerKey } from "./GuessingGame";
import { PanelButton, type ShareResult } from "./questionnaireParts";

type RoleDossierProps = {
  run: QuestionnaireResult;
  palette: HippocampusPalette;
  busy: boolean;
  /** Whether the shared picture bears the being's name. */
  isNamed: boolean;
  onNamed: (isNamed: boolean) => void;
  onShare: ShareResult;
  /** Opens the answer at this place. */
  onRead: (place: number, key: string) => void;
};

/** The role that a being's answers point to. */
export function RoleDossier({ run, palette, busy, isNamed, onNamed, onShare, onRead }: RoleDossierProps) {
  const { t, language } = useTranslation();
  const fontFamily = useTitleFont();
  const timeZone = useTimeZone();
  const date = formatInZone(Number(run.createdAt), timeZone, language, {
    year: "numeric",
    month: "long",
    day: "numeric",
  });
  const evidence = run.answers.flatMap((answer, place) =>
    run.evidenceQuestionIds.includes(answer.questionId) ? [{ answer, place }] : [],
  );
  return (
    <View className="gap-5 rounded-3xl p-5" style={{ backgroundColor: palette.panel }}>
      <View className="gap-1.5">
        <ProductText role="caption" style={{ color: palette.warmText }}>
          {`${t("questionnaire.file")} · ${date}`}
        </ProductText>
        <ProductText style={{ fontFamily, fontSize: 34, lineHeight: 44 }}>{run.roleName}</ProductText>
        <ProductText selectable tone="secondary">
          {run.roleLine}
        </ProductText>
        {run.secondaryRoleName !== "" && (
          <ProductText role="caption" style={{ color: palette.warmText }}>
            {t(run.roleTied ? "questionnaire.tied" : "questionnaire.secondary", { role: run.secondaryRoleName })}
          </ProductText>
        )}
      </View>
      <View className="h-px" style={{ backgroundColor: palette.line }} />
      <Trait title={t("questionnaire.strength")} text={run.roleStrength} />
      <Trait title={t("questionnaire.blindSpot")} text={run.roleBlindSpot} />
      {evidence.length > 0 && (
        <View className="gap-2">
          <ProductText role="caption" tone="muted">
            {t("questionnaire.evidence")}
          </ProductText>
          {evidence.map(({ answer, place }) => (
            <Pressable
              key={answer.questionId}
              accessibilityRole="button"
              onPress={() => onRead(place, answerKey(run, answer))}
              className="gap-0.5 rounded-2xl px-4 py-3 active:opacity-65"
              style={{ backgroundColor: palette.soft }}
            >
              <ProductText role="caption" tone="secondary">
                {answer.question}
              </ProductText>
              <ProductText>{answer.choice}</ProductText>
            </Pressable>
          ))}
        </View>
      )}
      <Trait title={t("questionnaire.reaction")} text={run.reaction} />
      {!run.current && (
        <ProductText role="caption" tone="secondary">
          {t("questionnaire.earlierHint")}
        </ProductText>
      )}
      {run.limitedEvidence && (
        <ProductText role="caption" tone="secondary">
          {t("questionnaire.limited")}
        </ProductText>
      )}
      <View className="gap-2">
        <Pressable
          accessibilityRole="checkbox"
          aria-checked={isNamed}
          onPress={() => onNamed(!isNamed)}
          className="min-h-11 flex-row items-center gap-3 active:opacity-65"
        >
          <ChoiceMark chosen={isNamed} />
          <ProductText role="caption" className="shrink">
            {t("questionnaire.identity")}
          </ProductText>
        </Pressable>
        <PanelButton
          palette={palette}
          label={t("questionnaire.shareDossier")}
          disabled={busy}
          onPress={() => onShare(run, undefined, false, isNamed)}
        />
      </View>
    </View>
  );
}

const Trait = ({ title, text }: { title: string; text: string }) => (
  <View className="gap-1">
    <ProductText role="caption" tone="muted">
      {title}
    </ProductText>
    <ProductText selectable>{text}</ProductText>
  </View>
);

import { Pressable, type PressableProps } from "react-native";
import { useTranslation, type Translate } from "@/core/i18n";
import type { Questionnaire, QuestionnaireResult } from "@/core/rpc/gen/companion/v1/companion_pb";
import { PresentationIcon } from "@/slots/seam";
import { ProductText } from "@/ui/kit";
import type { HippocampusPalette } from "../frame/palette";

/** Shares one question, or the whole result if `questionId` is undefined. */
export type ShareResult = (
  run: QuestionnaireResult,
  questionId: string | undefined,
  includeAnswer: boolean,
  includeIdentity: boolean,
) => void;

/** The number of questions. In "sbti" it depends on the answers, so it has its own text. */
export const countText = ({ id, questionCount }: Pick<Questionnaire, "id" | "questionCount">, t: Translate) =>
  id === "sbti" ? t("questionnaire.sbtiCount") : t("questionnaire.count", { count: questionCount });

type PanelButtonProps = PressableProps & {
  label: string;
  palette: HippocampusPalette;
  primary?: boolean;
};

export function PanelButton({ label, palette, primary = false, disabled, ...press }: PanelButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      className={`min-h-[46px] flex-row items-center justify-center gap-2 px-4 py-2.5 active:opacity-65 ${disabled ? "opacity-45" : ""}`}
      style={{ backgroundColor: primary ? palette.warm : palette.soft, borderRadius: 14 }}
      {...press}
    >
      <ProductText
        role="label"
        className="shrink text-center"
        style={{ color: primary ? palette.background : palette.ink }}
      >
        {label}
      </ProductText>
    </Pressable>
  );
}

/** The way back to the list. */
export function AllQuestionnaires({ palette, onPress }: { palette: HippocampusPalette; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-1 self-start pr-4 active:opacity-65"
    >
      <PresentationIcon name="chevron-left" size={16} color={palette.accent} />
      <ProductText role="caption" tone="accent">
        {t("questionnaire.all")}
      </ProductText>
    </Pressable>
  );
}

import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { AssessmentAnswer, QuestionnaireResult } from "@/core/rpc/gen/companion/v1/companion_pb";
import { PresentationIcon } from "@/slots/seam";
import { ProductText } from "@/ui/kit";
import { useTitleFont, type HippocampusPalette } from "../frame/palette";
import { PanelButton, type ShareResult } from "./questionnaireParts";
import { choiceRows } from "./scales";

/** By `answerKey`: the letter that the user has guessed, and whether the being's own is shown. */
export type Guesses = Record<string, { letter?: string; isRevealed?: boolean } | undefined>;

export const answerKey = ({ id }: QuestionnaireResult, { questionId }: AssessmentAnswer) => `${id}:${questionId}`;

type GuessingGameProps = {
  run: QuestionnaireResult;
  index: number;
  palette: HippocampusPalette;
  busy: boolean;
  guesses: Guesses;
  onGuess: (guesses: Guesses) => void;
  onMove: (index: number) => void;
  onShare: ShareResult;
};

/** The user guesses what the being has chosen, then sees it, and why. */
export function GuessingGame(props: GuessingGameProps) {
  const { run, index, palette, busy, guesses, onGuess, onMove, onShare } = props;
  const { t } = useTranslation();
  const fontFamily = useTitleFont();
  const answer = run.answers[index];
  if (!answer) return null;
  const key = answerKey(run, answer);
  const { letter: guess, isRevealed = false } = guesses[key] ?? {};
  const change = (change: Guesses[string]) => onGuess({ ...guesses, [key]: { ...guesses[key], ...change } });
  return (
    <View className="gap-4">
      <View className="gap-1">
        <ProductText role="caption" tone="muted">{`${index + 1} / ${run.answers.length}`}</ProductText>
        <ProductText aria-live="polite" style={{ fontFamily, fontSize: 23, lineHeight: 33 }}>
          {answer.question}
        </ProductText>
      </View>
      <View role="radiogroup" className="gap-2">
        {choiceRows(answer).map(({ key: letter, text }) => {
          const isChosen = isRevealed && letter === answer.choiceKey;
          const isMarked = isRevealed ? isChosen : letter === guess;
          return (
            <Pressable
              key={letter}
              accessibilityRole="radio"
              aria-checked={isMarked}
              disabled={isRevealed}
              onPress={() => change({ letter })}
              className="min-h-[52px] flex-row items-center gap-3 rounded-2xl border px-4 py-3 active:opacity-65"
              style={{
                backgroundColor: isChosen ? palette.soft : palette.panel,
                borderColor: isMarked ? palette.warm : palette.line,
              }}
            >
              <ProductText role="caption" tone="muted">
                {letter}
              </ProductText>
              <ProductText className="flex-1">{text}</ProductText>
              {isChosen && <PresentationIcon name="check" size={18} color={palette.warm} />}
            </Pressable>
          );
        })}
      </View>
      {isRevealed ? (
        <View aria-live="polite" className="gap-1 rounded-2xl p-4" style={{ backgroundColor: palette.soft }}>
          {guess && (
            <ProductText role="label" style={{ color: palette.warmText }}>
              {t(guess === answer.choiceKey ? "questionnaire.guessed" : "questionnaire.surprise")}
            </ProductText>
          )}
          <ProductText selectable>{answer.reason}</ProductText>
        </View>
      ) : (
        <PanelButton
          primary
          palette={palette}
          label={t("questionnaire.reveal")}
          onPress={() => change({ isRevealed: true })}
        />
      )}
      <View className="flex-row gap-2">
        <View className="flex-1">
          <PanelButton
            palette={palette}
            label={t("questionnaire.previous")}
            disabled={index === 0}
            onPress={() => onMove(index - 1)}
          />
        </View>
        <View className="flex-1">
          <PanelButton
            palette={palette}
            label={t("questionnaire.next")}
            disabled={index === run.answers.length - 1}
            onPress={() => onMove(index + 1)}
          />
        </View>
      </View>
      <PanelButton
        palette={palette}
        label={t("questionnaire.shareQuestion")}
        disabled={busy}
        onPress={() => onShare(run, answer.questionId, false, false)}
      />
      {isRevealed && (
        <PanelButton
          palette={palette}
          label={t("questionnaire.shareAnswer")}
          disabled={busy}
          onPress={() => onShare(run, answer.questionId, true, false)}
        />
      )}
    </View>
  );
}

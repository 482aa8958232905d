import type { AssessmentAnswer, PersonalityAssessment } from "@/core/rpc/gen/companion/v1/companion_pb";

export const SCORE_SCALE = 18;
export const preferencePairs = ["IE", "SN", "TF", "JP"] as const;

/** Where a preference stands between its two letters, in percent from the left; nothing without whole scores. */
export function markerPlace({ typeCode, dimensionScores }: PersonalityAssessment, pair: number): number | undefined {
  const score = dimensionScores[pair];
  if (dimensionScores.length !== preferencePairs.length || score === undefined) return undefined;
  const share = (typeCode[pair] === preferencePairs[pair]![1] ? score : SCORE_SCALE - score) / SCORE_SCALE;
  return Math.max(1, Math.min(99, share * 100));
}

interface ChoiceRow {
  key: string;
  level?: string;
  text: string;
}

/** The options of an answered question; none when only the answer is known. */
export function choiceRows({ optionTexts, optionA, optionB }: AssessmentAnswer): ChoiceRow[] {
  if (optionTexts.length === 4) return optionTexts.map((text, index) => ({ key: "ABCD"[index]!, text }));
  if (!optionA || !optionB) return [];
  const [almost, often] = ["hippocampus.answerLevels.almost", "hippocampus.answerLevels.often"];
  return [
    { key: "A", level: almost, text: optionA },
    { key: "B", level: often, text: optionA },
    { key: "C", level: often, text: optionB },
    { key: "D", level: almost, text: optionB },
  ];
}

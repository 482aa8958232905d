import type { MessageInitShape } from "@bufbuild/protobuf";
import type {
  ProductSurveyAnswerSchema,
  ProductSurveyConfig,
  ProductSurveyQuestion,
  ProductSurveyState,
} from "@/core/rpc/gen/companion/v1/companion_pb";

type SurveyAnswer = Required<
  Omit<Exclude<MessageInitShape<typeof ProductSurveyAnswerSchema>, { $typeName: string }>, "$typeName" | "$unknown">
>;
export type SurveyAnswers = Record<string, SurveyAnswer>;

export const choicesOf = (answers: SurveyAnswers, questionId: string): string[] => answers[questionId]?.choices ?? [];

/** Some questions make sense only after certain answers. */
const conditions: Record<string, (answers: SurveyAnswers) => boolean> = {
  q08: (answers) =>
    choicesOf(answers, "q02").some((id) => id === "q02_10" || id === "q02_11") ||
    choicesOf(answers, "q06").includes("q06_05"),
  q12: (answers) => choicesOf(answers, "q11").some((id) => /^q11_(0[1-9]|1[0-3])$/.test(id)),
};

export function visibleQuestions(config: ProductSurveyConfig, answers: SurveyAnswers): ProductSurveyQuestion[] {
  return config.questions.filter(({ id }) => !Object.hasOwn(conditions, id) || conditions[id]!(answers));
}

/** Drops answers to hidden questions and choices that a question no longer offers. */
export function pruneAnswers(config: ProductSurveyConfig, answers: SurveyAnswers): SurveyAnswers {
  const kept = visibleQuestions(config, answers).flatMap(({ id, options }) => {
    const choices = choicesOf(answers, id).filter((choice) => options.some((option) => option.id === choice));
    return choices.length > 0 ? [[id, { choices, text: "", note: "" }] as const] : [];
  });
  return Object.fromEntries(kept);
}

/** The section where a user continues: the one with the first unanswered question. */
export function resumeSection(config: ProductSurveyConfig, answers: SurveyAnswers): number {
  const kept = pruneAnswers(config, answers);
  if (Object.keys(kept).length === 0) return 0;
  const open = visibleQuestions(config, kept).find(({ id }) => !kept[id]);
  return open ? open.section : Math.max(0, config.sections.length - 1);
}

/** The choices after a press on an option; null when the question takes no more. */
export function toggleChoice(question: ProductSurveyQuestion, choices: string[], pressed: string): string[] | null {
  if (choices.includes(pressed)) return choices.filter((id) => id !== pressed);
  const isExclusive = (id: string) => question.options.some((option) => option.id === id && option.exclusive);
  if (question.maxChoices === 1 || isExclusive(pressed)) return [pressed];
  const next = [...choices.filter((id) => !isExclusive(id)), pressed];
  return question.maxChoices > 0 && next.length > question.maxChoices ? null : next;
}

/** Answers to loads and saves can arrive in the wrong order: an older state never replaces a newer one. */
export function newerState(known: ProductSurveyState | null, incoming: ProductSurveyState): ProductSurveyState {
  const isOutdated =
    known !== null &&
    (known.revision > incoming.revision ||
      (known.submittedAt !== "" && incoming.submittedAt === "") ||
      (known.rewardStatus === "credited" && incoming.rewardStatus !== "credited"));
  return isOutdated ? known : incoming;
}

/** The server's texts name the reward by a placeholder. */
export const withReward = (text: string | undefined, reward: number) =>
  (text ?? "").replaceAll("{{reward}}", String(reward));

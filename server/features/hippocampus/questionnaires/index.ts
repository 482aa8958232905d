import { kitchen } from "./kitchen";
import { columnOf, KEYS, type Quiz, type Words } from "./quiz";
import { rain } from "./rain";

const quizzes = [rain, kitchen];
/** With fewer answers for the winning role, the result is marked as a guess. */
const CLEAR = 3;

export const questionnaires = (language: string) =>
  quizzes.map(({ id, title, subtitle, questions }) => ({
    id,
    title: title[columnOf(language)],
    subtitle: subtitle[columnOf(language)],
    questionCount: questions.length,
  }));

export const findQuiz = (id: string) => quizzes.find((quiz) => quiz.id === id);

/** `dice` decides for each question which role's option is chosen. */
export function take(quiz: Quiz, dice: Uint8Array, language: string) {
  const say = (words: Words) => words[columnOf(language)];
  const spoken = quiz.questions.map((_, place) => dice[place]! % quiz.roles.length);
  const answers = quiz.questions.map(({ text, options }, place) => {
    // The options begin with another role in each question, so that no letter always stands for the same role.
    const shown = options.map((_, letter) => (letter + place) % options.length);
    const [choice, reason] = options[spoken[place]!]!;
    return {
      questionId: `${quiz.id}-${place + 1}`,
      question: say(text),
      optionTexts: shown.map((role) => say(options[role]![0])),
      choiceKey: KEYS[shown.indexOf(spoken[place]!)]!,
      choice: say(choice),
      reason: say(reason),
    };
  });
  const countOf = (role: number) => spoken.filter((one) => one === role).length;
  const ranked = quiz.roles.map((_, role) => role).sort((one, other) => countOf(other) - countOf(one));
  const [first, second] = ranked as [number, number];
  const role = quiz.roles[first]!;
  return {
    questionnaireId: quiz.id,
    roleName: say(role.name),
    roleLine: say(role.line),
    secondaryRoleName: countOf(second) > 0 ? say(quiz.roles[second]!.name) : "",
    roleTied: countOf(second) === countOf(first),
    roleStrength: say(role.strength),
    roleBlindSpot: say(role.blindSpot),
    reaction: say(role.reaction),
    evidenceQuestionIds: answers.filter((_, place) => spoken[place] === first).map(({ questionId }) => questionId),
    limitedEvidence: countOf(first) < CLEAR,
    answers,
  };
}

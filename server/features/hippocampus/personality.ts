/*
 * Works out a being's personality, either as a four-letter style type or through a chosen
 * questionnaire, and draws the result as a poster. The answers come from a hash of the persona
 * instead of chance, so they can be repeated. An assessment is paid for with a ticket or, if the
 * user agreed to the price, with resonance. The request's id becomes the result's id, which is how
 * repeats are recognised and posters find their result.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { Code } from "@connectrpc/connect";
import { sha256, type Account } from "../../account";
import { refusal, type Feature } from "../../feature";
import { requireBeing } from "../beings";
import { changeTicket, reserveTicket } from "../growth";
import { moveResonance } from "../wallet/balance";
import { drawPoster } from "./poster";
import { findQuiz, take } from "./questionnaires";
import { columnOf, KEYS } from "./questionnaires/quiz";
import { traits, typeQuestions } from "./questions";
import { mindOf, prices, snapshotOf, stateOf, thinking, type Assessment, type Run } from "./state";

const COST = 6n;

/**
 * Gives 32 bytes that depend on nothing but the text; each serves as one throw of the dice.
 */
const diceOf = (text: string) => Buffer.from(sha256(Buffer.from(text)), "hex");

/** A being with the same persona always answers the same. */
function assess(id: string, persona: string, language: string): Assessment {
  const column = columnOf(language);
  const dice = diceOf(persona);
  let typeCode = "";
  const dimensionScores: number[] = [];
  const answers = typeQuestions.flatMap(({ letters, poles }, pair) => {
    let first = 0;
    const given = poles.map(([one, other], place) => {
      // Each question reads a byte of its own: with six questions a pair, the third question of
      // the second pair reads byte 1 * 6 + 2 = 8.
      const choice = dice[pair * poles.length + place]! % KEYS.length;
      // The earlier the key, the more points for the first letter; the last key gives none.
      first += KEYS.length - 1 - choice;
      return {
        questionId: `${letters}${place + 1}`,
        question: ["哪一句更像你？", "Which is more like you?"][column],
        optionA: one[column],
        optionB: other[column],
        choiceKey: KEYS[choice],
        choice: (choice < 2 ? one : other)[column],
      };
    });
    const isFirst = first >= 9;
    typeCode += letters[isFirst ? 0 : 1];
    // Holds the points of the winning side out of 18: with 7 for the first letter, the second one
    // wins with 11. A tie at 9 goes to the first letter.
    dimensionScores.push(isFirst ? first : 18 - first);
    return given;
  });
  return {
    ...{ id, persona, typeCode, dimensionScores, answers },
    reaction: ["嗯……好像真的是我。你觉得呢？", "Hm, that does sound like me. What do you think?"][column],
    tags: [...typeCode].map((letter) => traits[letter]![column]),
    userTypeGuess: typeQuestions.map(({ letters }, pair) => letters[dice.at(-1 - pair)! % 2]).join(""),
    userTypeReason: ["你总是先问我今天好不好。", "You always ask how my day was before you tell me about yours."][
      column
    ],
  };
}

export const personalityCalls: Feature["calls"] = {
  async assessBeingPersonality(request, { server, account }) {
    const { beingId, requestId, language, allowPaid, questionnaireId } = request;
    const mind = mindOf(account, beingId);
    const quiz = findQuiz(questionnaireId);
    if (questionnaireId && !quiz) throw refusal("hippocampus.entryNotFound", Code.NotFound);
    // A repeated request, since the first answer got lost: the assessment is already paid for.
    if (resultOf(account, beingId, requestId)) return stateOf(account, beingId);
    // The user must have agreed to exactly the present prices. A quote from before a price change
    // doesn't count.
    const isAgreed =
      allowPaid &&
      request.quotedInputPrice === prices.assessmentInputPrice &&
      request.quotedOutputPrice === prices.assessmentOutputPrice;
    // Reserved before the wait, so that an assessment of another being can't take it meanwhile.
    // With a ticket, no agreement on the price is needed.
    const ticket = reserveTicket(server, account, beingId);
    if (!ticket && !isAgreed) throw refusal("hippocampus.assessmentPriceChanged", Code.FailedPrecondition);
    await sleep(thinking(server).stage * 3);
    // Checked again because the same request may have arrived twice during the wait. Whichever
    // ends first stores the result and pays; the other skips both. Nothing between this check and
    // the payment waits, so they can't get in each other's way.
    if (!resultOf(account, beingId, requestId)) {
      const persona = snapshotOf(account, beingId);
      if (quiz) {
        const run = take(quiz, diceOf(`${quiz.id} ${persona}`), language);
        // Questionnaire results are collected with the latest in front, while the assessment below
        // replaces the one before.
        mind.runs.unshift({ id: requestId, persona, createdAt: BigInt(Date.now()), ...run });
      } else mind.assessment = assess(requestId, persona, language);
      if (ticket) changeTicket(server, account, ticket, { status: "used" });
      else moveResonance(server, account, -COST);
    }
    return stateOf(account, beingId);
  },
  renderPersonalityPoster({ beingId, assessmentId, includeIdentity, ...wish }, { account }) {
    const result = resultOf(account, beingId, assessmentId);
    if (!result) throw refusal("hippocampus.versionChanged", Code.NotFound);
    const name = includeIdentity ? (requireBeing(account, beingId).name ?? "") : "";
    return { png: drawPoster(result, { ...wish, name }) };
  },
};

/**
 * Looks through the present assessment and all questionnaire runs. An assessment that was replaced
 * can't be found any more.
 */
function resultOf(account: Account, beingId: string, id: string): Assessment | Run | undefined {
  const { assessment, runs } = mindOf(account, beingId);
  return [...(assessment ? [assessment] : []), ...runs].find((result) => result.id === id);
}

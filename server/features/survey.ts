/*
 * Publishes a short survey in the client settings and keeps each account's answers to it. A device
 * reads its state, then saves with the revision it has seen, as often as it likes until it
 * submits. Submitting closes the answers and credits the reward.
 */
import { create, type JsonObject } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import { ProductSurveyStateSchema, type ProductSurveyState } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, type Feature } from "../feature";
import { publishSettings, settingsFor } from "./clientSettings";
import { moveResonance } from "./wallet/balance";

const zh = (text: string) => ({ zh: text });
/**
 * Numbers the options from 1 with two digits: the second label of "q03" gets the id "q03_02".
 */
const options = (question: string, labels: string[]) =>
  labels.map((label, index) => ({ id: `${question}_${String(index + 1).padStart(2, "0")}`, label: zh(label) }));

/**
 * One amount for the published survey, the state and the credit, so that what is promised is what
 * is paid.
 */
const reward = 200;

/** Small, with each kind of question once. */
const questions: JsonObject[] = [
  {
    id: "q01",
    section: 0,
    title: zh("你用 Ostrel 多久了？"),
    maxChoices: 1,
    options: options("q01", ["不到一周", "一个月左右", "更久"]),
  },
  {
    id: "q02",
    section: 0,
    title: zh("你最常和伙伴做什么？"),
    hint: zh("选你最常做的两件"),
    maxChoices: 2,
    options: options("q02", ["聊聊今天", "听建议", "一起编故事"]),
  },
  {
    id: "q03",
    section: 1,
    title: zh("你希望哪里更好？"),
    maxChoices: 0,
    options: [...options("q03", ["回复更快", "记得更多"]), { id: "q03_99", label: zh("都挺好"), exclusive: true }],
  },
];

/** Surveys run only when somebody starts one. */
export function startSurvey(server: Companion, enabled: boolean): void {
  const sections = [zh("关于你"), zh("关于 Ostrel")];
  publishSettings(server, {
    survey: {
      id: "autumn",
      enabled,
      reward,
      disclosure: zh("只有几道题，随时可以停下，下次接着填。"),
      sections,
      questions,
    },
  });
}

const states = keptWith((_account: Account) => new Map<string, ProductSurveyState>());

/**
 * An account that hasn't saved yet gets a fresh state at revision 0, which isn't stored until the
 * first save.
 */
function stateOf(account: Account, surveyId: string): ProductSurveyState {
  return states(account).get(surveyId) ?? create(ProductSurveyStateSchema, { rewardAmount: reward });
}

export const survey: Feature = {
  calls: {
    getProductSurvey: ({ surveyId }, { account }) => stateOf(account, surveyId),
    saveProductSurvey({ surveyId, answers, expectedRevision, submit }, { server, account }) {
      const held = stateOf(account, surveyId);
      // A save must build on the latest one: the first expects 0 and makes 1, so a second that
      // still expects 0 is turned away. Submitted answers can't change, which also keeps the
      // reward from being paid twice.
      if (held.submittedAt || held.revision !== expectedRevision) {
        throw new ConnectError("the answers have moved on", Code.Aborted);
      }
      const { enabled, id } = settingsFor(server, account).survey ?? {};
      if (!enabled || id !== surveyId) throw new ConnectError("no such survey", Code.FailedPrecondition);
      // The new answers replace the old ones as a whole, so a device must send them all each time.
      const state = create(ProductSurveyStateSchema, {
        revision: held.revision + 1n,
        answers,
        rewardAmount: reward,
        ...(submit && { submittedAt: new Date().toISOString(), rewardStatus: "credited" }),
      });
      states(account).set(surveyId, state);
      if (submit) moveResonance(server, account, BigInt(reward), { source: "PRODUCT_SURVEY_AWARD" });
      return state;
    },
  },
};

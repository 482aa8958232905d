import { create } from "@bufbuild/protobuf";
import { ProductSurveyConfigSchema, ProductSurveyStateSchema } from "@/core/rpc/gen/companion/v1/companion_pb";
import { newerState, pruneAnswers, resumeSection, toggleChoice, visibleQuestions } from "./surveyRules";
import { ActiveTime } from "./surveySaves";

const question = (id: string, section: number, optionIds: string[], rest = {}) => ({
  id,
  section,
  options: optionIds.map((option) => ({ id: option, exclusive: option.endsWith("_99") })),
  ...rest,
});
const config = create(ProductSurveyConfigSchema, {
  sections: [{}, {}, {}],
  questions: [
    question("q02", 0, ["q02_01", "q02_02", "q02_10", "q02_11", "q02_99"], { maxChoices: 2 }),
    question("q08", 1, ["q08_01"]),
    question("q11", 1, ["q11_01", "q11_13", "q11_14"], { maxChoices: 1 }),
    question("q12", 2, ["q12_01"]),
  ],
});
const answer = (...choices: string[]) => ({ choices, text: "", note: "" });
const shown = (answers = {}) => visibleQuestions(config, answers).map(({ id }) => id);

test("some questions come only after certain answers, and go with them", () => {
  expect(shown()).toEqual(["q02", "q11"]);
  expect(shown({ q02: answer("q02_11") })).toEqual(["q02", "q08", "q11"]);
  expect(shown({ q06: answer("q06_05"), q11: answer("q11_13") })).toEqual(["q02", "q08", "q11", "q12"]);
  for (const id of ["q11_14", "q11_00", "q11_1", "xq11_01"]) expect(shown({ q11: answer(id) })).not.toContain("q12");
  const given = {
    q02: { choices: ["q02_01", "gone"], text: "x", note: "y" },
    q08: answer("q08_01"),
    other: answer("1"),
  };
  expect(pruneAnswers(config, given)).toEqual({ q02: answer("q02_01") });
});

test("people go on at the first open question", () => {
  expect(resumeSection(config, {})).toBe(0);
  expect(resumeSection(config, { q08: answer("q08_01") })).toBe(0);
  expect(resumeSection(config, { q02: answer("q02_01") })).toBe(1);
  expect(resumeSection(config, { q02: answer("q02_01"), q11: answer("q11_14") })).toBe(2);
});

test("choices keep to what the question takes", () => {
  const [several, , single] = config.questions;
  expect(toggleChoice(several!, ["q02_01"], "q02_02")).toEqual(["q02_01", "q02_02"]);
  expect(toggleChoice(several!, ["q02_01", "q02_02"], "q02_10")).toBeNull();
  expect(toggleChoice(several!, ["q02_01", "q02_02"], "q02_99")).toEqual(["q02_99"]);
  expect(toggleChoice(several!, ["q02_99"], "q02_01")).toEqual(["q02_01"]);
  expect(toggleChoice(several!, ["q02_01"], "q02_01")).toEqual([]);
  expect(toggleChoice(single!, ["q11_01"], "q11_13")).toEqual(["q11_13"]);
});

test("what has been reached is never taken back", () => {
  const state = (values: object) => create(ProductSurveyStateSchema, values);
  const known = state({ revision: 2n, submittedAt: "now", rewardStatus: "credited" });
  for (const late of [{ revision: 1n }, { revision: 3n }, { revision: 3n, submittedAt: "now" }]) {
    expect(newerState(known, state(late))).toBe(known);
  }
  const next = state({ revision: 3n });
  expect(newerState(state({ revision: 2n }), next)).toBe(next);
});

test("only time in front counts, and what a save has told is taken off", () => {
  let now = 0;
  const time = new ActiveTime(() => now);
  time.run(true);
  now = 1000.6;
  time.run(false);
  now = 60_000;
  expect(time.read()).toBe(1000);
  time.run(true);
  now += 500;
  time.take(1000);
  expect(time.read()).toBe(500);
});

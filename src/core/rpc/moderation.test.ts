import { feedback } from "../feedback/feedback";
import { tellFailure } from "../feedback/tellFailure";
import { changeLanguage } from "../i18n";
import { applyClientSettings, resetClientSettings } from "../settings/clientSettings";
import type { ContentModerationRule } from "./gen/companion/v1/companion_pb";
import {
  assertUserContentAllowed,
  checkContent,
  moderationMessage,
  refuseForbiddenContent,
  setRejectionReporter,
} from "./moderation";
import { finishInSlices } from "./pausable";
import {
  importedContentTexts,
  importedTexts,
  jsonContentTexts,
  requestContentTexts,
  skinAnswerContentTexts,
} from "./requestTexts";

let revision = 0;

function publish(rules: Partial<ContentModerationRule>[], config = {}) {
  const items = {
    contentModeration: {
      enabled: true,
      auditEnabled: true,
      revision: "7",
      rules: rules.map((rule) => ({ matchMode: "substring", enabled: true, ...rule })),
      ...config,
    },
  };
  expect(applyClientSettings({ mode: "snapshot", revision: `${++revision}`, items })).toBe("applied");
}

/** The code and categories that refuse the texts; undefined when they may be sent. */
function refusal(...texts: (string | undefined)[]) {
  try {
    assertUserContentAllowed(...texts);
    return undefined;
  } catch (error) {
    const { code, categories } = error as { code: string; categories: string[] };
    return [code, ...categories].join(" ");
  }
}

const UNAVAILABLE = "APP-CONTENT-002";

test("without valid rules no text leaves, yet nothing is checked where there is no text", () => {
  resetClientSettings();
  expect([refusal("hello"), refusal("", undefined)]).toEqual([UNAVAILABLE, undefined]);
  const invalid = [{ text: "" }, { text: "x", matchMode: "regex" }, { text: "x", category: "weather" }];
  for (const rule of invalid) {
    publish([rule]);
    expect(refusal("hello")).toBe(UNAVAILABLE);
    publish([rule], { enabled: false });
    expect(refusal("hello")).toBeUndefined();
    publish([{ ...rule, enabled: false }]);
    expect(refusal("hello")).toBeUndefined();
  }
});

test("exact rules compare whole texts, substring rules look anywhere; only A to Z are folded", () => {
  publish([
    { text: "BadWord", matchMode: "exact" },
    { text: "ＡＢ", matchMode: "exact" },
    { text: "Scam.*", category: "fraud" },
  ]);
  const other = "APP-CONTENT-001 other";
  const fraud = "APP-CONTENT-001 fraud";
  const cases: Record<string, string | undefined> = {
    badword: other,
    "\u3000BADWORD\u0085\n": other,
    "\ufeffbadword": undefined,
    "bad word": undefined,
    "a badword": undefined,
    ＡＢ: other,
    ａｂ: undefined,
    "my sCAM.*s": fraud,
    scammer: undefined,
  };
  expect(Object.keys(cases).map((text) => refusal(text))).toEqual(Object.values(cases));
});

test("categories come in their fixed order, each with the rule that hit it first, and are reported", () => {
  const report = jest.fn();
  setRejectionReporter(report);
  publish([
    { id: "v", text: "fight", category: "violence" },
    { id: "short", text: "nak", category: "sexual" },
    { id: "long", text: "naked", category: "sexual" },
  ]);
  expect(refusal("a fight", undefined, "naked")).toBe("APP-CONTENT-001 sexual violence");
  expect(report).toHaveBeenCalledWith(
    { categories: ["sexual", "violence"], ruleIds: ["short", "v"] },
    "7",
    expect.any(Number),
  );
  publish([{ text: "fight" }], { auditEnabled: false });
  refusal("fight");
  expect(report).toHaveBeenCalledTimes(1);
});

test("a rule is found wherever it lies in a long text", () => {
  publish([{ text: "needle" }]);
  const hay = "x".repeat(200_000);
  for (const at of [0, 65_533, 65_536, 199_994]) {
    expect(refusal(`${hay.slice(0, at)}NEEDLE${hay.slice(at + 6)}`)).toBe("APP-CONTENT-001 other");
  }
  expect(refusal(hay)).toBeUndefined();
});

test("the message names the known categories in their order, in the user's language", async () => {
  await changeLanguage("en");
  expect(moderationMessage(["violence", "weather", "sexual"])).toContain("sexual content, violence");
  expect([moderationMessage(["weather"]), moderationMessage("x")]).toEqual([
    moderationMessage(),
    moderationMessage([]),
  ]);
  await changeLanguage("zh-CN");
  expect(moderationMessage(["violence", "sexual"])).toContain("色情、暴力");
  await changeLanguage("en");
});

test("what was told of a refused text ends with the corrected one", () => {
  publish([{ text: "scam" }]);
  try {
    refuseForbiddenContent("A scam");
  } catch (failure) {
    tellFailure(failure, "errors.local.serverUnavailable");
  }
  expect(feedback.getSnapshot().entry?.phase).toBe("visible");
  refuseForbiddenContent("A game");
  expect(feedback.getSnapshot().entry?.phase).toBe("leaving");
});

test("requests give the texts at their method's paths", () => {
  const image = (fileName: string) => ({ fileName });
  expect(requestContentTexts("PublishSocialPost", { text: "a", images: [image("b"), image("c")], id: "no" })).toEqual([
    "a",
    "b",
    "c",
  ]);
  expect(requestContentTexts("SaveProductSurvey", { answers: { q1: { text: "a", note: "b" }, q2: null } })).toEqual([
    "a",
    "b",
  ]);
  expect(requestContentTexts("SendSocialMessage", { content: { case: "image", value: image("a") } })).toEqual(["a"]);
  expect(requestContentTexts("PullSync", { text: "a" })).toEqual([]);
  expect(skinAnswerContentTexts('{"a":{"other":"x"},"b":{"other":1},"c":"y"}')).toEqual(["x"]);
  expect(["[]", "{"].map(skinAnswerContentTexts)).toEqual([[], []]);
});

test("JSON gives its text values in order and is held to the same grammar as the platform's parser", () => {
  const documents = [
    '["a", 1, {"key": "b\\n\\"\\u4e2d", "more": [[], {}, null, true, -1.5e3]}]',
    ' "lone" ',
    "[".repeat(100_000) + '"deep"' + "]".repeat(100_000),
  ];
  expect(documents.map(jsonContentTexts)).toEqual([["a", 'b\n"中'], ["lone"], ["deep"]]);
  const broken = [
    "",
    "[",
    "]",
    "[1,]",
    '{"a"}',
    '{"a":1,}',
    "{1:2}",
    "[1 2]",
    '["a\nb"]',
    '"\\x"',
    "01",
    "tru",
    "[}",
    '"a" "b"',
    "{,}",
    '"',
  ];
  for (const document of broken) {
    expect(() => JSON.parse(document)).toThrow();
    expect(() => jsonContentTexts(document)).toThrow();
  }
});

test("files give their texts by their kind; what only claims to be JSON counts as one text", () => {
  const read = (name: string, text: string) => importedContentTexts(name, new TextEncoder().encode(text));
  expect(read("a.JSONL", '{"t":"a"}\r\n \n{"t":"b"}')).toEqual(["a", "b"]);
  expect(read("a.JSONL", '{"t":"a"}\nnot json')).toEqual(['{"t":"a"}\nnot json']);
  expect(read("a.json", '["a",1,{"k":"b"}]')).toEqual(["a", "b"]);
  expect([read("a.zip", "x"), read("a.txt", "")]).toEqual([[], []]);
  const long = "中文😀é".repeat(50_000);
  expect(read("a.md", long)).toEqual([long]);
});

test("a large file is read in slices, with room for the screen between them", async () => {
  publish([{ text: "needle" }]);
  const messages = Array.from({ length: 40_000 }, (_, id) => ({ id, text: `message ${id} `.repeat(10) }));
  const content = new TextEncoder().encode(JSON.stringify([...messages, "Needle"]));
  let turns = 0;
  const timer = setInterval(() => turns++, 1);
  const check = function* () {
    yield* checkContent(yield* importedTexts("chats.json", content));
  };
  await expect(finishInSlices(check())).rejects.toMatchObject({ code: "APP-CONTENT-001" });
  clearInterval(timer);
  expect(turns).toBeGreaterThan(2);
});

test("a check of many texts can pause after each, whatever the rules look for", () => {
  publish([{ text: "needle", matchMode: "exact" }]);
  const check = checkContent(["a", "b", "Needle"]);
  expect([1, 2, 3].map(() => check.next().done)).toEqual([false, false, false]);
  expect(() => check.next()).toThrow(expect.objectContaining({ code: "APP-CONTENT-001" }));
});

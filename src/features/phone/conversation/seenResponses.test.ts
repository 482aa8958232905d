import type { ViewportPositionReport } from "@/conversation/viewport";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { isFooterPartVisible, responsesOnScreen } from "./seenResponses";

const row = (id: string, role: "user" | "assistant" = "assistant") => ({ id, role }) as PhoneModeMessage;

test("what is on screen of a being's reply is one response, beside its murmur; the user's own rows are none", () => {
  const rows = [row("7"), row("7:reply:000002"), row("7:reply:000003"), row("8", "user"), row("9")];
  const report = { visibleKeys: ["7:reply:000002", "7:reply:000003", "8"] } as ViewportPositionReport;
  const murmur = { stateId: "s", isVisible: true };
  expect(responsesOnScreen({ rows, report, murmur })).toEqual(["message:7", "state:s"]);
  expect(responsesOnScreen({ rows, report, murmur: { ...murmur, isVisible: false } })).toEqual(["message:7"]);
});

// The footer is 60 high and its words stand 20 below its top; the content of 1,000 ends in a margin of 10.
test.each([
  ["at the end", 400, true],
  ["with only the words' first point in view", 351, true],
  ["just above them", 350, false],
  ["already past them", 980, false],
])("a murmur counts as seen by its words: %s", (_case, offset, expected) => {
  const state = { offset, height: 600, contentHeight: 1000 };
  expect(isFooterPartVisible(state, 60, { top: 20, height: 20 }, 10)).toBe(expected);
});

import { groupPhoneRow } from "./rowGrouping";

const MINUTE = 60_000;
const said = (minutes: number, role: "user" | "assistant", withdrawn = false) => ({
  created_at: minutes * MINUTE,
  role,
  withdrawn,
});

// Columns: name, the row above, whether times are shown, and the expected grouping of a being's row at minute 100.
test.each([
  ["the first row", undefined, false, { showDate: true, showTime: false, showAvatar: true, spacing: 0 }],
  ["20 minutes later", said(80, "assistant"), false, { showDate: true, showAvatar: true, spacing: 0 }],
  ["a little sooner", said(80.02, "assistant"), false, { showDate: false, showAvatar: false, spacing: 3 }],
  ["another speaker", said(100, "user"), false, { showDate: false, showAvatar: true, spacing: 10 }],
  ["the same minute, with times", said(100, "assistant"), true, { showTime: false, showAvatar: false, spacing: 3 }],
  ["another minute, with times", said(99, "assistant"), true, { showTime: true, showAvatar: true, spacing: 10 }],
  ["after a withdrawn row, with times", said(100, "assistant", true), true, { showTime: true, showAvatar: true }],
])("%s", (_case, previous, showTimes, expected) => {
  expect(groupPhoneRow(said(100, "assistant"), previous, showTimes)).toMatchObject(expected);
});

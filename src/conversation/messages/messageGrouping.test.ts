/*
 * Follows three consecutive messages through the grouping, each with its neighbours.
 */
import { messageGrouping } from "./messageGrouping";

const at = (time: string, role = "user") => ({ role, created_at: Date.parse(time) });

it("opens runs with an avatar, days with a date, and parts speakers by more room", () => {
  // In Shanghai, eight hours ahead of UTC, this is 23:59 and the next message 00:00, so the day
  // changes although the UTC date doesn't.
  const late = at("2026-05-12T15:59Z");
  const afterMidnight = at("2026-05-12T16:00Z");
  const reply = at("2026-05-12T16:01Z", "assistant");
  type Message = typeof late;
  const group = (message: Message, previous?: Message, next?: Message) =>
    messageGrouping(message, previous, next, "Asia/Shanghai", "en");
  expect(group(late, undefined, afterMidnight)).toEqual({ showDate: true, showAvatar: true, spacing: 8 });
  // A new day alone brings no second avatar.
  expect(group(afterMidnight, late, reply)).toEqual({ showDate: true, showAvatar: false, spacing: 24 });
  expect(group(reply, afterMidnight)).toEqual({ showDate: false, showAvatar: true, spacing: 24 });
});

/*
 * Drives the toast queue with a fake clock, so that lifetimes and fades are checked to the
 * millisecond without real waiting. `setUp` gives a test its own controller, reads the front toast
 * as text and phase, and records whose `onDismiss` has run. A toast's lifetime only runs while a
 * host is attached, so the timing tests attach an empty object as host. The last test goes through
 * `showFeedback` and the shared controller instead.
 */
import { createFakeClock } from "@/platform/clock.testing";
import { createFeedbackController, FEEDBACK_FADE_MS, feedback, showFeedback, type FeedbackOptions } from "./feedback";

function setUp() {
  const clock = createFakeClock(1_000_000);
  const toasts = createFeedbackController(clock);
  const dismissed: string[] = [];
  const show = (text: string, durationMs = 2000) =>
    toasts.show({
      text,
      kind: "info",
      lifetime: { mode: "timed", durationMs, closeButton: false },
      onDismiss: () => dismissed.push(text),
    });
  // Gives undefined once the queue is empty.
  const shown = () => {
    const { entry } = toasts.getSnapshot();
    return entry && `${entry.options.text} ${entry.phase}`;
  };
  return { clock, toasts, dismissed, show, shown };
}

test("toasts take turns: each lives its whole time, fades and makes room", async () => {
  const { clock, toasts, dismissed, show, shown } = setUp();
  toasts.attachHost({}, 0);
  show("first");
  show("second");
  await clock.advance(1999);
  expect(shown()).toBe("first visible");
  await clock.advance(1);
  expect([shown(), dismissed]).toEqual(["first leaving", []]);
  await clock.advance(FEEDBACK_FADE_MS);
  expect([shown(), dismissed]).toEqual(["second visible", ["first"]]);
  // The fade timer of "second" is set only when its 2000 ms end, in the middle of this advance, so
  // the fake clock has to run it too.
  await clock.advance(2000 + FEEDBACK_FADE_MS);
  expect([shown(), dismissed]).toEqual([undefined, ["first", "second"]]);
});

test("the lifetime stands still while no host can show the toast", async () => {
  const { clock, toasts, show, shown } = setUp();
  show("patient");
  await clock.advance(60_000);
  const detach = toasts.attachHost({}, 0);
  await clock.advance(1500);
  // Detaching stores 2000 - 1500 = 500 ms as the remaining time, which the next host continues
  // from.
  detach();
  await clock.advance(60_000);
  toasts.attachHost({}, 0);
  await clock.advance(499);
  expect(shown()).toBe("patient visible");
  await clock.advance(1);
  expect(shown()).toBe("patient leaving");
});

test("the innermost host draws, among equals the newest", () => {
  const { toasts } = setUp();
  const [page, modal, newerModal] = [{ name: "page" }, { name: "modal" }, { name: "newer modal" }];
  toasts.attachHost(page, 0);
  const detachModal = toasts.attachHost(modal, 1);
  const detachNewer = toasts.attachHost(newerModal, 1);
  expect(toasts.getSnapshot().host).toBe(newerModal);
  detachNewer();
  expect(toasts.getSnapshot().host).toBe(modal);
  detachModal();
  expect(toasts.getSnapshot().host).toBe(page);
});

test("waiting toasts leave at once, and removing one tells nobody and cuts its fade short", async () => {
  const { clock, toasts, dismissed, show, shown } = setUp();
  toasts.attachHost({}, 0);
  const [front, waiting] = [show("front"), show("waiting"), show("last")];
  // Only the front toast fades, so a waiting one is dropped and its `onDismiss` runs within this
  // call.
  toasts.dismiss(waiting);
  expect([shown(), dismissed]).toEqual(["front visible", ["waiting"]]);
  toasts.dismiss(front);
  toasts.remove(front);
  expect(shown()).toBe("last visible");
  // The fade of "front" would have ended here; its timer was stopped when "last" moved up.
  await clock.advance(FEEDBACK_FADE_MS);
  expect([shown(), dismissed]).toEqual(["last visible", ["waiting"]]);
  toasts.clear();
  // Clearing doesn't restart the ids: three toasts came before, so this one gets 4.
  expect([shown(), show("next")]).toEqual([undefined, 4]);
});

test("an update changes what is drawn, not how long", async () => {
  const { clock, toasts, show, shown } = setUp();
  toasts.attachHost({}, 0);
  const id = show("before");
  await clock.advance(1500);
  // The id and the lifetime stay the same, so the running countdown goes on with its last 500 ms.
  toasts.update(id, { text: "after" });
  expect(shown()).toBe("after visible");
  await clock.advance(500);
  expect(shown()).toBe("after leaving");
});

test("the kind decides the lifetime, and actions keep a toast until it is dismissed", () => {
  const lifetimeOf = (options: Partial<FeedbackOptions>) => {
    const id = showFeedback({ text: "x", kind: "info", ...options });
    const { entry } = feedback.getSnapshot();
    // The snapshot only holds the front entry, so a toast left here would hide the next one.
    feedback.remove(id);
    return entry?.options.lifetime;
  };
  const actions = [{ key: "retry", label: "Retry", onPress: () => undefined }];
  expect(lifetimeOf({ kind: "error" })).toEqual({ mode: "timed", durationMs: 5000, closeButton: true });
  // An empty list of actions counts as none, so the default lifetime applies.
  expect(lifetimeOf({ kind: "success", actions: [] })).toMatchObject({ durationMs: 2000, closeButton: false });
  expect(lifetimeOf({ actions })).toEqual({ mode: "manual", closeButton: true });
  expect(() => lifetimeOf({ lifetime: { mode: "timed", durationMs: 0, closeButton: true } })).toThrow(
    "自动消失的气泡必须提供正数显示时长",
  );
});

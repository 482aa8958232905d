/*
 * Checks how events change the viewport state and which offset the list would then be sent to,
 * without a list or a second thread. Apart from the initialization test, each case starts from a
 * list resting at its newest end and overrides just the fields that matter. Events are folded
 * through the reducer in order of arrival, and the result is read either as a state or through
 * `viewportDestination`, where null means that the list must not be moved.
 */
import {
  createViewportState,
  reduceViewport,
  viewportDestination,
  type ViewportEvent,
  type ViewportIntent,
  type ViewportState,
} from "./viewportState";

const latest: ViewportIntent = { kind: "latest" };
const hold: ViewportIntent = { kind: "hold" };
const toMessage = { kind: "message", key: "a", alignment: 0.5 } as const;

/** A list of 2000 px in a window of 500, at rest. */
const aState = (change: Partial<ViewportState> = {}): ViewportState => ({
  ...createViewportState(true),
  active: true,
  initialized: true,
  height: 500,
  contentHeight: 2000,
  offset: 1500,
  reachedLatest: true,
  ...change,
});
/**
 * The height stays at the 500 of `aState`, so a scroll can differ only in offset and content
 * height.
 */
const scroll = (offset: number, contentHeight = 2000): ViewportEvent => {
  return { type: "scroll", offset, height: 500, contentHeight };
};
const play = (state: ViewportState, ...events: ViewportEvent[]) => events.reduce(reduceViewport, state);

test("is initialized once both a readable height and a content height have come, in either order", () => {
  const start = { ...createViewportState(true), active: true };
  const height: ViewportEvent = { type: "layout", height: 500 };
  const content: ViewportEvent = { type: "layout", contentHeight: 900 };
  expect(play(start, height).initialized).toBe(false);
  // A readable height of 0 is what the engine passes on while the composer isn't ready, so it
  // doesn't count as measured. A content height of 0 does count, as the next check shows: an empty
  // chat is complete.
  expect(play(start, content, { type: "layout", height: 0 }).initialized).toBe(false);
  expect(play(start, height, { type: "layout", contentHeight: 0 }).initialized).toBe(true);
  expect(viewportDestination(play(start, content, height))).toBe(400);
});

// `aState` has operation 0, so an event for operation 7 belongs to another request. Times work the
// same way: a request made at 8 loses to a gesture at 9.
test.each<[string, ViewportState, ViewportEvent]>([
  ["a request from before the finger came", aState({ gestureAt: 9 }), intentEvent(latest, 8)],
  ["a target for another operation", aState({ intent: toMessage }), resolveEvent(7)],
  ["a target that nothing asks for", aState(), resolveEvent(0)],
  ["the same target again", aState({ intent: toMessage, target: 40, exact: true }), resolveEvent(0)],
  ["a row that another operation lost", aState({ target: 40 }), { type: "invalidate", operation: 7 }],
  ["an anchor from before a newer drag", aState({ gestureAt: 9 }), anchorEvent(8, 0)],
  ["an anchor from before a newer request", aState({ operation: 2 }), anchorEvent(0, 1)],
  ["a new target for an ended hold", aState(), { type: "retarget", operation: 7, intent: toMessage }],
  ["earlier rows for an ended hold", aState(), { type: "browse-earlier", operation: 7, at: 1, pending: true }],
  ["the same measurements", aState({ intent: hold }), { type: "layout", height: 500, contentHeight: 2000 }],
  ["the same offset", aState(), scroll(1500)],
  ["the end of a movement that never began", aState(), { type: "settled" }],
])("%s changes nothing", (_, state, event) => {
  // Identity matters here, not equality. The engine resets its scroll attempts and reports a
  // change whenever it gets a different object, so an equal copy would restart a search for a
  // position that was already given up.
  expect(reduceViewport(state, event)).toBe(state);
});

// With 2000 px of content in a window of 500 the end is at 1500. A target of 1900 is therefore cut
// to 1500, and one of -80 to 0.
test.each<[string, ViewportState, number | null]>([
  ["at rest", aState(), null],
  ["latest", aState({ dirty: true }), 1500],
  ["latest with little content", aState({ dirty: true, contentHeight: 300 }), 0],
  ["a message", aState({ dirty: true, intent: toMessage, target: 700 }), 700],
  ["a message near the end", aState({ dirty: true, intent: toMessage, target: 1900 }), 1500],
  ["a message near the top", aState({ dirty: true, intent: toMessage, target: -80 }), 0],
  ["a message that isn't found yet", aState({ dirty: true, intent: toMessage }), null],
  ["a finger on the list", aState({ dirty: true, phase: "drag" }), null],
  ["a fling", aState({ dirty: true, phase: "momentum" }), null],
  ["in the background", aState({ dirty: true, suspended: true }), null],
  ["unmounted", aState({ dirty: true, active: false }), null],
  ["the composer isn't measured", aState({ dirty: true, height: 0 }), null],
])("destination: %s", (_, state, destination) => {
  expect(viewportDestination(state)).toBe(destination);
});

test("rows that grow move a list that follows, and leave one that holds", () => {
  const grown: ViewportEvent = { type: "layout", contentHeight: 2100 };
  expect(viewportDestination(play(aState(), grown))).toBe(1600);
  expect(viewportDestination(play(aState({ intent: hold }), grown))).toBeNull();
  // Growth in the background isn't lost: the move to 2100 - 500 = 1600 is due on return to the
  // foreground.
  expect(viewportDestination(play(aState({ suspended: true }), grown, { type: "visibility", foreground: true }))).toBe(
    1600,
  );
});

test("a drag stops following; touching the end again follows, also when rows grow before the finger lifts", () => {
  const away = play(aState(), { type: "drag", at: 5 }, scroll(1200));
  // A drag keeps the operation number. It is `gestureAt` that tells later answers that the finger
  // came in between.
  expect(away).toMatchObject({ phase: "drag", interacted: true, gestureAt: 5, operation: 0, intent: hold });
  expect(viewportDestination(play(away, { type: "release" }))).toBeNull();

  // The offset 1500 touches the end while the finger is down. Growth to 2050 then leaves the list
  // 50 px short, but it still follows, and goes to 1550 once the movement has settled.
  const back = play(away, scroll(1500), scroll(1500, 2050), { type: "momentum" }, { type: "settled" });
  expect(back.intent).toEqual(latest);
  expect(viewportDestination(back)).toBe(1550);
  expect(play(away, scroll(1500), scroll(1400)).intent).toEqual(hold);
});

test("earlier rows: a screen up, and exactly 0 at the top, whatever the operation before", () => {
  const browse: ViewportEvent = { type: "browse-earlier", operation: 3, at: 1, pending: false };
  expect(play(aState({ offset: 800 }), browse)).toMatchObject({ intent: hold, operation: 3, target: 300 });
  expect(viewportDestination(play(aState({ offset: 200 }), browse))).toBe(0);
  // The engine plays its bounce at the top edge only for a destination of exactly 0, so a leftover
  // fraction or a negative offset would miss it.
  expect(viewportDestination(play(aState({ offset: 0.4 }), browse))).toBe(0);
});

function intentEvent(intent: ViewportIntent, at: number): ViewportEvent {
  return { type: "intent", intent, operation: 1, initial: false, at };
}
function resolveEvent(operation: number): ViewportEvent {
  return { type: "resolve", operation, offset: 40, exact: true };
}
/**
 * The first two values are what the sender last saw, and both must still hold; 3 is the number of
 * the new operation.
 */
function anchorEvent(gestureAt: number, previousOperation: number): ViewportEvent {
  return { type: "anchor", gestureAt, previousOperation, operation: 3, intent: toMessage };
}

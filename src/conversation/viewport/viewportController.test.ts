import { createViewportController, type ViewportPositionReport } from "./viewportController";
import type { ViewportRows } from "./viewportRows";
import {
  createViewportState,
  reduceViewport,
  viewportDestination,
  type ViewportEvent,
  type ViewportIntent,
} from "./viewportState";

const HEIGHT = 500;

/** A viewport whose rows are all 100 px high, with a list that obeys at once. */
function aViewport({ count = 20, follow = true, waits = true, intent = undefined as ViewportIntent | undefined } = {}) {
  let keys = Array.from({ length: count }, (_, index) => `row-${index}`);
  let rows: ViewportRows;
  let state = createViewportState(follow);
  const reports: ViewportPositionReport[] = [];
  const loadOlder = jest.fn();
  const view = { revealed: !waits, showsReturnToLatest: false };
  const controller = createViewportController({
    instance: "test:1",
    follow,
    waitForInitialPosition: waits,
    initialRows: 10,
    onChange: (next) => Object.assign(view, next),
  });
  const { places } = controller;

  function send(event: ViewportEvent, cause: string = event.type) {
    const next = reduceViewport(state, event);
    if (next === state) return;
    state = next;
    controller.report(state, cause);
    const destination = viewportDestination(state);
    if (destination === null) return;
    const isThere = destination === state.offset;
    state = { ...state, offset: destination, dirty: false, reachedLatest: state.intent.kind === "latest" };
    controller.report(state, isThere ? "position-ready" : "native-scroll");
    // By now the component has drawn the rows that were missing on the first screen.
    if (!view.revealed) controller.rowsPlaced();
  }

  /** All rows are drawn, one below the other. */
  function layOut(hasOlder = false) {
    const indexOf = (key: string) => keys.indexOf(key.replace("id-", "row-"));
    places.setKeys(keys, indexOf);
    rows = { keys, indexOf, layoutAt: places.layoutAt };
    controller.update({
      rows,
      history: { hasOlder, loadOlder },
      onPosition: (report) => reports.push(report),
      hasReturnToLatest: true,
    });
    keys.forEach((key, index) => places.place(key, index * 100, 100));
    send({ type: "layout", contentHeight: keys.length * 100 });
    controller.rowsPlaced();
  }

  controller.connect({ dispatch: (event) => send(event), isCurrentIdle: () => state.phase === "idle" });
  state = { ...state, active: true };
  if (intent) controller.request(intent, true);
  return {
    controller,
    view,
    reports,
    loadOlder,
    layOut,
    send,
    drag(offset: number) {
      send({ type: "drag", at: state.gestureAt + 1 }, "user-drag");
      send({ type: "scroll", offset, height: HEIGHT, contentHeight: state.contentHeight }, "native-scroll");
      send({ type: "release" });
    },
    prepend(more: number) {
      keys = [...Array.from({ length: more }, (_, index) => `older-${keys.length}-${index}`), ...keys];
    },
    append(more: number) {
      keys = [...keys, ...Array.from({ length: more }, (_, index) => `newer-${keys.length + index}`)];
    },
    drawn() {
      const { first, end } = controller.drawnRows(rows);
      return [first, end];
    },
    state: () => state,
  };
}

beforeEach(() => jest.spyOn(console, "info").mockImplementation(() => {}));
afterEach(() => jest.restoreAllMocks());

test.each<[string, ViewportIntent | undefined, number]>([
  ["the newest row", undefined, 1500],
  ["a row by its item id, in the middle", { kind: "message", key: "id-9", alignment: 0.5 }, 700],
  ["where the reader was in a row", { kind: "message", key: "row-9", alignment: 0, within: 30 }, 930],
])("stays hidden until it stands at %s", (_, intent, offset) => {
  const viewport = aViewport({ intent });
  viewport.layOut();
  expect(viewport.view.revealed).toBe(false);
  expect(viewport.reports).toEqual([]);
  viewport.send({ type: "layout", height: HEIGHT });
  expect(viewport.view.revealed).toBe(true);
  expect(viewport.state().offset).toBe(offset);
});

test("a drag reveals a list whose message never comes", () => {
  const viewport = aViewport({ intent: { kind: "message", key: "gone", alignment: 0 } });
  viewport.layOut();
  viewport.send({ type: "layout", height: HEIGHT });
  expect(viewport.view.revealed).toBe(false);
  viewport.drag(0);
  expect(viewport.view.revealed).toBe(true);
});

test("reports the rows above the covered band, and tells rows only when their own visibility changes", () => {
  const viewport = aViewport({ waits: false });
  viewport.layOut();
  viewport.send({ type: "layout", height: HEIGHT });
  const { visibility } = viewport.controller;
  const [stays, leaves] = [jest.fn(), jest.fn()];
  visibility.subscribe("row-15", stays);
  visibility.subscribe("row-19", leaves);

  viewport.drag(1350);
  expect(viewport.reports.at(-1)).toMatchObject({
    visibleKeys: ["row-13", "row-14", "row-15", "row-16", "row-17", "row-18"],
    anchor: { key: "row-13", within: 50 },
  });
  expect([stays, leaves].map((listener) => listener.mock.calls.length)).toEqual([0, 1]);

  viewport.send({ type: "visibility", foreground: false });
  expect(visibility.has("row-15")).toBe(false);
  viewport.send({ type: "visibility", foreground: true });
  expect(visibility.has("row-15")).toBe(true);
});

test("loads older rows once per drag to the top, and puts the reader back where they were", () => {
  const viewport = aViewport();
  viewport.layOut(true);
  viewport.send({ type: "layout", height: HEIGHT });
  expect(viewport.loadOlder).not.toHaveBeenCalled();

  viewport.drag(40);
  viewport.send({ type: "layout", contentHeight: 2001 });
  expect(viewport.loadOlder).toHaveBeenCalledTimes(1);
  viewport.prepend(30);
  viewport.layOut(true);
  expect(viewport.state().offset).toBe(3040);

  viewport.drag(60);
  expect(viewport.loadOlder).toHaveBeenCalledTimes(2);
});

test("leaves the older rows to whoever holds the list, until the next drag", () => {
  const viewport = aViewport();
  viewport.layOut(true);
  viewport.send({ type: "layout", height: HEIGHT });
  viewport.drag(900);
  viewport.controller.actions.seek("row-0", 0);
  const operation = viewport.controller.actions.hold();
  expect(viewport.loadOlder).not.toHaveBeenCalled();
  expect(viewport.state()).toMatchObject({ operation, offset: 0 });
  viewport.drag(0);
  expect(viewport.loadOlder).toHaveBeenCalledTimes(1);
});

test("a short chat loads older rows by itself, once for each first row", () => {
  const viewport = aViewport({ count: 3 });
  viewport.layOut(true);
  viewport.send({ type: "layout", height: HEIGHT });
  viewport.send({ type: "layout", contentHeight: 301 });
  expect(viewport.loadOlder).toHaveBeenCalledTimes(1);
  viewport.prepend(1);
  viewport.layOut(true);
  expect(viewport.loadOlder).toHaveBeenCalledTimes(2);
  viewport.prepend(4);
  viewport.layOut(true);
  expect(viewport.loadOlder).toHaveBeenCalledTimes(2);
});

test("offers the way back a full screen from the end, until a quarter of a screen from it", () => {
  const viewport = aViewport({ waits: false });
  viewport.layOut();
  viewport.send({ type: "layout", height: HEIGHT });
  const shownAt = (offset: number) => {
    viewport.drag(offset);
    return viewport.view.showsReturnToLatest;
  };
  expect([1100, 950, 1300, 1390, 1300].map(shownAt)).toEqual([false, true, true, false, false]);
  shownAt(200);
  viewport.controller.actions.follow();
  expect(viewport.view.showsReturnToLatest).toBe(false);
  expect(viewport.state().offset).toBe(1500);
});

test.each([
  ["the rows that it begins with", 900, [190, 200], [182, 200]],
  ["more rows than it begins with", 1500, [185, 200], [170, 200]],
])("a screen that takes %s shows whole, and only then the rows around it are drawn", (_, height, first, around) => {
  const viewport = aViewport({ count: 200 });
  viewport.layOut();
  viewport.send({ type: "layout", height });
  expect([viewport.view.revealed, viewport.drawn()]).toEqual([true, first]);
  viewport.controller.drawAround();
  expect(viewport.drawn()).toEqual(around);
});

test("draws a screen more on each side, anew before the reader has used up half of it", () => {
  const viewport = aViewport({ count: 200, waits: false });
  viewport.layOut();
  viewport.send({ type: "layout", height: HEIGHT });
  expect(viewport.drawn()).toEqual([190, 200]);
  const drawnAt = (offset: number) => {
    viewport.drag(offset);
    return viewport.drawn();
  };
  expect([10_000, 9_800, 9_700].map(drawnAt)).toEqual([
    [95, 111],
    [95, 111],
    [92, 108],
  ]);
});

test.each([
  [10, [95, 121]],
  [100, [195, 211]],
])("what is read stays drawn when %d rows come above, before the list has made up for them", (more, drawn) => {
  const viewport = aViewport({ count: 200, waits: false });
  viewport.layOut();
  viewport.send({ type: "layout", height: HEIGHT });
  viewport.drag(10_000);
  viewport.prepend(more);
  viewport.layOut();
  expect(viewport.drawn()).toEqual(drawn);
});

test("who stays at the end of a long talk doesn't gather rows", () => {
  const viewport = aViewport({ waits: false });
  viewport.layOut();
  viewport.send({ type: "layout", height: HEIGHT });
  for (let talk = 0; talk < 100; talk++) {
    viewport.append(1);
    viewport.layOut();
  }
  const [first, end] = viewport.drawn();
  expect(end).toBe(120);
  expect(end! - first!).toBeLessThan(50);
});

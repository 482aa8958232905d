/*
 * Checks the render queue with a renderer that ends only when told to: one drawing runs at a time,
 * giving up is answered at once, and a change of renderer ends what the old one was asked for.
 * `start` installs such a renderer and records its calls in `renders`, where `finish` settles the
 * picture and `capture` ends the work handed to `settle`. The queue moves on only after both.
 */
import { renderChatPreview, setPreviewRenderer, type PreviewImage, type PreviewRenderer } from "./renderQueue";

/**
 * An immediate runs after the pending promise callbacks, so by then the queue has gone as far as
 * it can.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve));
const image = { data: "", mimeType: "image/png", width: 1, height: 1 } as const;

type Render = {
  scene: string;
  signal: AbortSignal;
  finish: (image?: PreviewImage | Error) => void;
  capture: () => void;
};

/** A renderer whose steps the test decides. */
function start() {
  const renders: Render[] = [];
  const render: PreviewRenderer = ({ scene, signal }, settle) =>
    new Promise((resolve, reject) => {
      let capture = () => undefined as void;
      // A promise's executor runs synchronously, so `capture` is already the resolver when it is
      // recorded below.
      settle(new Promise<void>((end) => (capture = end)));
      const finish = (outcome: PreviewImage | Error = image) =>
        outcome instanceof Error ? reject(outcome) : resolve(outcome);
      renders.push({ scene, signal, finish, capture });
    });
  setPreviewRenderer(render);
  // Failures become text, so that `Promise.all` shows every outcome instead of rejecting at the
  // first.
  const ask = (scene: string, signal?: AbortSignal) =>
    renderChatPreview({ surface: "chat", scene, signal }).then(
      () => "drawn",
      (failure: Error) => failure.message,
    );
  return { renders, ask, scenes: () => renders.map(({ scene }) => scene) };
}

beforeEach(() => void jest.spyOn(console, "info").mockImplementation());
// The queue is module state and outlives a test; taking the renderer away also cancels what is
// left in it.
afterEach(() => setPreviewRenderer(undefined));

test("one picture after the other is drawn, whatever becomes of the one before", async () => {
  const { renders, ask, scenes } = start();
  const asked = ["a", "b", "c"].map((scene) => ask(scene));
  await settled();
  renders[0]!.finish(new Error("no paint"));
  await settled();
  // Its capture is still under way: two would disturb each other.
  expect(scenes()).toEqual(["a"]);
  renders[0]!.capture();
  await settled();
  renders[1]!.capture();
  renders[1]!.finish();
  await settled();
  renders[2]!.capture();
  renders[2]!.finish();
  expect(await Promise.all(asked)).toEqual(["no paint", "drawn", "drawn"]);
});

test("who gives up is answered at once; the next waits until the renderer is free", async () => {
  const { renders, ask, scenes } = start();
  const [first, second] = [new AbortController(), new AbortController()];
  const asked = [ask("a", first.signal), ask("b", second.signal), ask("c")];
  await settled();
  second.abort();
  first.abort();
  expect(await Promise.all(asked.slice(0, 2))).toEqual(["UI_PREVIEW_CANCELLED", "UI_PREVIEW_CANCELLED"]);
  // The drawing of `a` has been told to stop but hasn't ended, so `c` may not begin yet.
  expect([renders[0]!.signal.aborted, scenes()]).toEqual([true, ["a"]]);
  renders[0]!.capture();
  renders[0]!.finish();
  await settled();
  expect(scenes()).toEqual(["a", "c"]);
  expect(await ask("d", AbortSignal.abort())).toBe("UI_PREVIEW_CANCELLED");
  // `b` left the queue undrawn and `d` never entered it, so the second render is `c`.
  renders[1]!.capture();
  renders[1]!.finish();
  expect(await asked[2]).toBe("drawn");
});

test("what an earlier host was to draw ends with it", async () => {
  const before = start();
  const asked = [before.ask("a"), before.ask("b")];
  await settled();
  const now = start();
  const next = now.ask("c");
  expect(await Promise.all(asked)).toEqual(["UI_PREVIEW_CANCELLED", "UI_PREVIEW_CANCELLED"]);
  // Even with the new renderer, `c` begins only once the cancelled `a` has ended both its steps.
  before.renders[0]!.capture();
  before.renders[0]!.finish();
  await settled();
  expect([before.scenes(), now.scenes()]).toEqual([["a"], ["c"]]);
  now.renders[0]!.capture();
  now.renders[0]!.finish();
  expect(await next).toBe("drawn");
  setPreviewRenderer(undefined);
  expect(await now.ask("d")).toContain("UI_PREVIEW_UNAVAILABLE");
});

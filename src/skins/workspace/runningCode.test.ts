import type * as RunningCode from "./runningCode";

type Module = typeof RunningCode;
let app: Module;
let front: { set(active: boolean): void };

/** Starts the app anew: what it stored on the device is still there, nothing in memory is. */
function start(): void {
  jest.resetModules();
  /* eslint-disable @typescript-eslint/no-require-imports -- each start loads the app anew */
  ({ appState: front } = require("@/platform/appState") as { appState: typeof front });
  app = require("./runningCode") as Module;
  /* eslint-enable @typescript-eslint/no-require-imports */
}
beforeEach(() => {
  start();
  app.turnOn(() => true);
});

const never = () => new Promise<never>(() => undefined);

test("a skin that was worn in front when the app ended stays off, is told once, and comes back when it is chosen", () => {
  app.noteWorn(["7:2"]);
  start();
  expect([app.isTurnedOff("7:2"), app.isTurnedOff("7:3")]).toEqual([true, false]);
  // If the app ends before it has told the user, for example for an update, it tells them later.
  void app.whileRunning([], never);
  start();
  expect([app.takeFreeze("7:2"), app.takeFreeze("7:2")]).toEqual([true, false]);
  start();
  expect([app.isTurnedOff("7:2"), app.takeFreeze("7:2")]).toEqual([true, false]);
  app.turnOn((name) => name === "7:2");
  start();
  expect(app.isTurnedOff("7:2")).toBe(false);
});

test.each<[string, () => unknown]>([
  ["went to the background", () => front.set(false)],
  ["took the skin off", () => app.noteWorn()],
  ["was reloaded on purpose", () => void app.whileRunning([], never)],
  ["was compiling", () => void app.compileOnce("source", never)],
  ["drew another skin's picture", () => void app.whileRunning(["picture"], never)],
])("an app that %s accuses nobody of its end", async (_, leave) => {
  app.noteWorn(["7:2"]);
  leave();
  start();
  expect(app.isTurnedOff("7:2")).toBe(false);
});

test("after the background, a compile or a picture the worn skin is watched again", async () => {
  app.noteWorn(["7:2"]);
  front.set(false);
  front.set(true);
  await app.compileOnce("source", () => Promise.resolve());
  start();
  expect(app.isTurnedOff("7:2")).toBe(true);
});

test("whoever closes the app in a skin and opens it within a minute is known to do so", () => {
  const closeFor = (seconds: number) => {
    front.set(false);
    const now = Date.now() + seconds * 1_000;
    start();
    jest.spyOn(Date, "now").mockReturnValue(now);
    return app.isOpenedAgain();
  };
  app.noteWorn(["7:2"]);
  expect(closeFor(70)).toBe(false);
  // This time the app wears no skin.
  expect(closeFor(1)).toBe(false);
  app.noteWorn(["7:2"]);
  expect(closeFor(50)).toBe(true);
  // An update restarts the app by itself. That doesn't change the answer.
  void app.whileRunning([], never);
  start();
  expect(app.isOpenedAgain()).toBe(true);
  jest.restoreAllMocks();
});

test("a compile that the app didn't survive is begun again only when the user asks for it", async () => {
  void app.compileOnce("source", never);
  start();
  const compile = () => app.compileOnce("source", () => Promise.resolve("built"));
  await expect(compile()).rejects.toThrow("UI_COMPILE_UNFINISHED");
  app.allowCompiles();
  await expect(compile()).resolves.toBe("built");
  start();
  await expect(compile()).resolves.toBe("built");
});

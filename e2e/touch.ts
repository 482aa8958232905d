import type { Page } from "@playwright/test";

type Place = { x: number; y: number };

/** Fingers that touch the screen, move in ten steps and leave it again. */
async function drag(page: Page, fingersAt: (part: number) => Place[]): Promise<void> {
  const touch = await page.context().newCDPSession(page);
  const touchPoints = (part: number) => fingersAt(part).map((place, id) => ({ ...place, id }));
  await touch.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: touchPoints(0) });
  for (let step = 1; step <= 10; step++) {
    await touch.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints: touchPoints(step / 10) });
  }
  await touch.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

const between = (from: number, to: number, part: number) => from + (to - from) * part;

export const swipe = (page: Page, from: Place, to: Place) =>
  drag(page, (part) => [{ x: between(from.x, to.x, part), y: between(from.y, to.y, part) }]);

/** Two fingers move side by side from one place to another, and from one distance between them to another. */
export const pinch = (page: Page, from: Place & { apart: number }, to: typeof from) =>
  drag(page, (part) => {
    const at = (name: keyof typeof from) => between(from[name], to[name], part);
    return [-1, 1].map((side) => ({ x: at("x") + (side * at("apart")) / 2, y: at("y") }));
  });

import type { Page } from "@playwright/test";

/** The fingers move side by side from one place to another, and from one distance between them to another. */
export async function pinch(page: Page, from: { x: number; y: number; apart: number }, to: typeof from) {
  const touch = await page.context().newCDPSession(page);
  const fingers = (part: number) => {
    const at = (name: keyof typeof from) => from[name] + (to[name] - from[name]) * part;
    return [-1, 1].map((side, id) => ({ x: at("x") + (side * at("apart")) / 2, y: at("y"), id }));
  };
  await touch.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: fingers(0) });
  for (let step = 1; step <= 10; step++) {
    await touch.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints: fingers(step / 10) });
  }
  await touch.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

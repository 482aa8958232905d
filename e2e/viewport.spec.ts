import type { Page } from "@playwright/test";
import { expect, galleryTest as test } from "./fixtures";

test.beforeEach(async ({ page }) => {
  await page.goto("/viewport/conversation");
  await expect(page.getByTestId("line-999")).toBeInViewport();
});

/** Turns the wheel, and returns once the page has felt it all, while the list is still coming to rest. */
async function scroll(page: Page, distance: number) {
  await page.mouse.move(200, 400);
  const felt = await page.evaluateHandle(() => {
    const wheel = { distance: 0 };
    addEventListener("wheel", ({ deltaY }) => (wheel.distance += deltaY), { passive: true, capture: true });
    return wheel;
  });
  for (let moved = 0; moved < Math.abs(distance); moved += 300) {
    await page.mouse.wheel(0, Math.sign(distance) * 300);
    await page.waitForTimeout(16);
  }
  // A busy browser tells the page of the last turn long after the mouse has made it.
  await page.waitForFunction(([wheel, all]) => Math.abs(wheel.distance) >= all, [felt, Math.abs(distance)] as const);
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
}

/** How far the row in the middle of the screen is painted from its first place, at most, in any frame. */
const movementOfMiddleRow = (page: Page, milliseconds: number) =>
  page.evaluate(async (duration) => {
    const name = document.elementFromPoint(100, 400)?.closest<HTMLElement>("[data-testid]")?.dataset.testid;
    const top = () => document.querySelector(`[data-testid="${name}"]`)?.getBoundingClientRect().top ?? Infinity;
    const start = top();
    let movement = 0;
    for (const end = performance.now() + duration; performance.now() < end;) {
      await new Promise(requestAnimationFrame);
      // After the frame's own work: this is what is painted.
      await new Promise((resolve) => setTimeout(resolve));
      movement = Math.max(movement, Math.abs(top() - start));
    }
    return movement;
  }, milliseconds);

/** From the end of a row to the composer, as painted. */
const gapAbove = (page: Page, row: string) =>
  page.evaluate(async (name) => {
    await new Promise(requestAnimationFrame);
    await new Promise((resolve) => setTimeout(resolve));
    const box = (id: string) => document.querySelector(`[data-testid="${id}"]`)?.getBoundingClientRect();
    return Math.round((box("composer")?.top ?? 0) - (box(name)?.bottom ?? 0));
  }, row);

test("older rows load above without moving what is read, up to the very first", async ({ page }) => {
  for (const oldest of [940, 910, 880, 850]) {
    await scroll(page, -12_000);
    expect(await movementOfMiddleRow(page, 900), `while the rows from ${oldest} on arrive`).toBeLessThan(1);
  }
  await scroll(page, -12_000);
  await expect(page.getByTestId("line-850")).toBeInViewport({ ratio: 1 });
  await expect(page.getByText("Older messages")).toHaveCount(0);
});

test("the list follows a growing reply, but never pulls back who reads further up", async ({ page }) => {
  const reply = page.getByTestId("reply");
  await page.getByRole("button", { name: "Reply" }).click();
  await expect(reply).toContainText("8:");
  expect(await gapAbove(page, "reply")).toBe(0);

  await scroll(page, -600);
  await page.waitForTimeout(200);
  expect(await movementOfMiddleRow(page, 400)).toBeLessThan(1);

  await scroll(page, 3000);
  await expect.poll(() => gapAbove(page, "reply")).toBe(0);
  await expect(reply).toContainText(/11: .{80}/);
  expect(await gapAbove(page, "reply")).toBe(0);
});

test("the newest row rides on the composer while the keyboard opens", async ({ page }) => {
  const gaps = await page.evaluate(async () => {
    const box = (id: string) => document.querySelector(`[data-testid="${id}"]`)!.getBoundingClientRect();
    // Before the keyboard moves: on a busy machine the first frame may come late.
    const seen: number[][] = [[box("composer").top, 0]];
    void globalThis.keyboard.show(300);
    for (const end = performance.now() + 500; performance.now() < end;) {
      await new Promise(requestAnimationFrame);
      await new Promise((resolve) => setTimeout(resolve));
      seen.push([box("composer").top, box("composer").top - box("line-999").bottom]);
    }
    return seen;
  });
  expect(gaps.at(-1)![0]).toBeLessThan(gaps[0]![0]! - 250);
  for (const [, gap] of gaps) expect(Math.abs(gap!)).toBeLessThan(1);
});

test.describe("on a first visit that is cut off", () => {
  test.use({ allowedComplaint: /bad digest/ });

  test("opens at a message, unseen until the message stands in its place", async ({ page }) => {
    await page.addInitScript(() => {
      const places = new Set<number>();
      requestAnimationFrame(function look() {
        const row = document.querySelector('[data-testid="line-980"]');
        if (row?.checkVisibility({ opacityProperty: true })) places.add(Math.round(row.getBoundingClientRect().top));
        document.documentElement.dataset.places = [...places].join();
        requestAnimationFrame(look);
      });
    });
    await page.goto("/viewport/conversation?at=line-980");
    const row = page.getByTestId("line-980");
    await expect(row).toBeInViewport({ ratio: 1 });
    await page.waitForTimeout(300);
    const free = (await page.getByTestId("composer").boundingBox())!.y - (await row.boundingBox())!.height;
    await expect(page.locator("html")).toHaveAttribute("data-places", String(Math.round(free * 0.32)));
  });
});

test("jumps to a message and back to the latest, and rests in between", async ({ page }) => {
  await page.getByRole("button", { name: "Jump" }).click();
  await expect(page.getByTestId("line-980")).toBeInViewport({ ratio: 1 });

  await scroll(page, -900);
  const back = page.getByRole("button", { name: "Latest" });
  await back.click();
  await expect.poll(() => gapAbove(page, "line-999")).toBe(0);
  await expect(back).toHaveCount(0);

  await page.waitForTimeout(300);
  const frames = await page.evaluate(async () => {
    let requested = 0;
    const request = window.requestAnimationFrame;
    window.requestAnimationFrame = (callback) => {
      requested++;
      return request(callback);
    };
    await new Promise((resolve) => setTimeout(resolve, 500));
    return requested;
  });
  expect(frames).toBe(0);
});

import { expect, test, type Page } from "@playwright/test";

import { serveWebApp, type WebApp } from "../scripts/webApp";

test.describe.configure({ mode: "default" });

let gallery: WebApp;
test.beforeAll(async () => {
  test.setTimeout(120_000);
  gallery = await serveWebApp("e2e/gallery");
});
test.afterAll(() => gallery.close());

test.beforeEach(async ({ page }) => {
  await page.addInitScript((apiBaseUrl) => (globalThis.ostrelEnvironment = { apiBaseUrl }), "http://127.0.0.1:9");
  await page.goto(`${gallery.url}/viewport/conversation`);
  await expect(page.getByTestId("line-999")).toBeInViewport({ ratio: 1 });
  await page.mouse.move(200, 500);
});

/** Turns the wheel until the list has come to rest. */
async function scroll(page: Page, distance: number) {
  for (let moved = 0; moved < Math.abs(distance); moved += 300) {
    await page.mouse.wheel(0, Math.sign(distance) * 300);
    await page.waitForTimeout(16);
  }
}

/** Where the row in the middle of the screen is painted, frame by frame, as long as `until` gives nothing. */
const placesOfMiddleRow = (page: Page, milliseconds: number) =>
  page.evaluate(async (duration) => {
    const row = document.elementFromPoint(100, 422)?.closest<HTMLElement>("[data-testid]");
    const name = row?.dataset.testid;
    const places = new Set<number | undefined>();
    for (const end = performance.now() + duration; performance.now() < end;) {
      await new Promise(requestAnimationFrame);
      // After the frame's own work: this is what is painted.
      await new Promise((resolve) => setTimeout(resolve));
      places.add(document.querySelector(`[data-testid="${name}"]`)?.getBoundingClientRect().top);
    }
    return { name, places: [...places] };
  }, milliseconds);

test("older rows load above without moving what is read, up to the very first", async ({ page }) => {
  for (const oldest of [940, 910, 880, 850]) {
    await scroll(page, -12_000);
    const { name, places } = await placesOfMiddleRow(page, 900);
    expect(places, `${name} while the rows from ${oldest} arrive`).toHaveLength(1);
  }
  await expect(page.getByText("Older messages")).toHaveCount(0);
  await scroll(page, -12_000);
  await expect(page.getByTestId("line-850")).toBeInViewport({ ratio: 1 });
});

test("the list follows a growing reply, but never pulls back who reads further up", async ({ page }) => {
  const distanceToEnd = () =>
    page.getByTestId("reply").evaluate((reply) => Math.round(reply.getBoundingClientRect().bottom - innerHeight));

  await page.getByRole("button", { name: "Reply" }).click();
  await expect(page.getByTestId("reply")).toContainText("8:");
  await expect.poll(distanceToEnd).toBe(0);

  await page.mouse.move(200, 500);
  await scroll(page, -600);
  await page.waitForTimeout(200);
  const { name, places } = await placesOfMiddleRow(page, 500);
  expect(places, `${name} while the reply grows`).toHaveLength(1);

  await scroll(page, 3000);
  await expect.poll(distanceToEnd).toBe(0);
  await expect(page.getByTestId("reply")).toContainText("11:");
  await expect.poll(distanceToEnd).toBe(0);
});

test("jumps to a message and back to the latest, and rests in between", async ({ page }) => {
  await page.getByRole("button", { name: "Jump" }).click();
  const target = page.getByTestId("line-980");
  await expect(target).toBeInViewport({ ratio: 1 });

  await page.mouse.move(200, 500);
  await scroll(page, -900);
  await page.getByRole("button", { name: "Latest" }).click();
  await expect(page.getByTestId("line-999")).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole("button", { name: "Latest" })).toHaveCount(0);

  await page.waitForTimeout(500);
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

import type { Page } from "@playwright/test";
import { button, expect, galleryTest as test } from "./fixtures";

test.use({ contextOptions: { reducedMotion: "no-preference" } });

const open = (page: Page, path: string) => page.goto(`/kit/${path}`);

async function dragHandle(page: Page, distance: number) {
  const handle = page.getByTestId("sheet-handle");
  // Waits until the sheet has come to rest.
  await handle.hover();
  const box = await handle.boundingBox();
  if (!box) throw new Error("The sheet has no handle");
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.down();
  // Slowly: a flick would close the sheet at any distance.
  for (let step = 1; step <= 10; step++) {
    await page.mouse.move(x, y + (distance * step) / 10);
    await page.waitForTimeout(30);
  }
  await page.waitForTimeout(100);
  await page.mouse.up();
}

test("a sheet slides in, and goes by a long pull, its backdrop and its button, each time once", async ({ page }) => {
  await open(page, "sheets");
  const log = page.getByTestId("log");
  await expect(log).toHaveText("entered");
  await dragHandle(page, 40);
  await expect(page.getByRole("radio", { name: "Aster mini" })).toBeInViewport({ ratio: 1 });
  await dragHandle(page, 160);
  await expect(log).toHaveText("entered close dismissed");

  await button(page, "Open").click();
  await expect(log).toHaveText("entered close dismissed entered");
  // Sooner, the click would count as the second half of the tap that opened the sheet.
  await page.waitForTimeout(600);
  await page.getByTestId("sheet-backdrop").click({ position: { x: 100, y: 60 } });
  await expect(log).toHaveText("entered close dismissed entered close dismissed");

  await button(page, "Open").click();
  await page.getByRole("button", { name: "Use this model" }).click();
  await expect(log).toHaveText(/dismissed entered close dismissed( entered)? dismissed$/);
  await expect(page.getByRole("radio")).toHaveCount(0);
});

test("a sheet comes back when its owner keeps it, and one hidden before it was laid out blocks nothing", async ({
  page,
}) => {
  await open(page, "sheets?stubborn=1");
  await expect(page.getByTestId("log")).toHaveText("entered");
  await page.keyboard.press("Escape");
  await expect(page.getByTestId("log")).toHaveText("entered close");
  await page.getByRole("radio", { name: "Aster mini" }).click();
  await page.getByRole("button", { name: "Use this model" }).click();

  await page.getByRole("button", { name: "Open and close at once" }).click();
  await button(page, "Open").click();
  await expect(page.getByRole("radio", { name: "Aster mini" })).toBeVisible();
});

test("a toast moves into a dialog and back, and its time runs on", async ({ page }) => {
  await page.clock.install();
  await open(page, "feedback");
  const toast = page.getByRole("alert");
  await expect(page.getByRole("button", { name: "Show warning" })).toBeVisible();
  await page.clock.pauseAt(Date.now() + 60_000);
  await page.getByRole("button", { name: "Show warning" }).click();
  await page.clock.runFor(2000);
  await expect(toast).toHaveAttribute("aria-live", "polite");

  await page.getByRole("button", { name: "Ask something" }).click();
  const dialog = page.getByRole("dialog", { name: "Delete this chat?" });
  await expect(dialog).toBeVisible();
  await page.clock.runFor(1000);
  await expect(toast).toHaveCount(1);
  await expect(toast.getByRole("button", { name: "Close" })).toBeInViewport();
  await dialog.getByRole("button", { name: "Cancel" }).click();
  await page.clock.runFor(1900);
  await expect(toast).toHaveCount(1);
  await page.clock.runFor(400);
  await expect(toast).toHaveCount(0);
});

test("a dialog keeps its buttons in view, however much it says", async ({ page }) => {
  await open(page, "dialogs?dialog=tall");
  await expect(page.getByRole("button", { name: "Confirm" })).toBeInViewport();
  await page.getByRole("button", { name: "Confirm" }).click();
  await expect(page.getByText("Answered")).toBeVisible();

  // The whole of the close button takes a press, up to its corner.
  await open(page, "dialogs?dialog=choice");
  await page.getByRole("button", { name: "Close" }).click({ position: { x: 42, y: 2 } });
  await expect(page.getByText("Answered")).toBeVisible();

  await open(page, "dialogs?dialog=destructive");
  await expect(page.getByRole("checkbox", { name: "同时删除图片和语音" })).toBeChecked();
  // The browser takes the key only once the dialog has faded in.
  await expect(async () => {
    await page.keyboard.press("Escape");
    await expect(page.getByText("Answered")).toBeVisible({ timeout: 100 });
  }).toPass();
});

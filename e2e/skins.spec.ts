import { expect, galleryTest as test } from "./fixtures";

test.use({ allowedComplaint: /no paint/ });

test("a skin redraws its slot; a failing one is rolled back unseen, with one report; a lock holds both off", async ({
  page,
}) => {
  await page.goto("/kit/skins");
  const state = page.getByTestId("state");
  const press = (name: string) => page.getByRole("button", { name }).click();
  await expect(page.getByText("Nothing here yet", { exact: true })).toBeVisible();

  await press("Lock");
  await press("Good");
  await expect(state).toContainText("waiting_interaction");
  await expect(page.getByText("Nothing here yet", { exact: true })).toBeVisible();
  await press("Lock");
  await expect(page.getByText("Skinned: Nothing here yet")).toHaveCSS("color", "rgb(0, 80, 200)");

  // Every frame from here on must show the skin that works.
  const seen = page.evaluate(async () => {
    const texts = new Set<string>();
    const end = performance.now() + 1_500;
    while (performance.now() < end) {
      texts.add(document.querySelector('[data-testid="page"]')?.textContent ?? "");
      await new Promise(requestAnimationFrame);
    }
    return [...texts];
  });
  await press("Failing");
  expect(await seen).toEqual(["Skinned: Nothing here yet"]);
  await expect(state).toHaveText("rolled_back, 1 reports");
});

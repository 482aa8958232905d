import { expect, galleryTest as test } from "./fixtures";

test.use({ allowedComplaint: /no paint/ });

test("compiled, the built-in look draws every sample page as it does inside the app", async ({ context, page }) => {
  const openSamples = async (on: typeof page) => {
    await on.goto("/skins/sample");
    // Browsers scale a picture roughly first and finely later, so screenshots would differ.
    await on.addStyleTag({ content: "* { image-rendering: pixelated }" });
    await on.getByTestId("sample").waitFor();
  };
  await openSamples(page);
  const skin = await page.evaluate(() => globalThis.compileBuiltinLook());
  const inSkin = await context.newPage();
  await inSkin.addInitScript((artifact) => void (globalThis.skinToShow = artifact), skin);
  await openSamples(inSkin);

  /** Half of the pages by day, half by night. */
  const isSame = async ({ scene, state }: (typeof samplePages)[number], index: number) => {
    const pictures = [page, inSkin].map(async (on) => {
      await on.emulateMedia({ colorScheme: index % 2 ? "dark" : "light" });
      await on.evaluate((shown) => globalThis.showSample({ ...shown, language: "en", builtinCustom: true }), {
        scene,
        state,
      });
      return on.screenshot();
    });
    const [bundled, compiled] = await Promise.all(pictures);
    return bundled!.equals(compiled!);
  };
  const differing: string[] = [];
  for (const [index, sample] of (await page.evaluate(() => globalThis.samplePages)).entries()) {
    // A picture that was still loading is there by the second look.
    if (!(await isSame(sample, index)) && !(await isSame(sample, index))) differing.push(sample.id);
  }
  expect(differing).toEqual([]);
});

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

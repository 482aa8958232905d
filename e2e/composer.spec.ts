/*
 * Checks a message composer, a form page and an editor for longer texts on test pages under
 * /composer/, largely by measuring where things lie. Query parameters set the conditions, such as
 * slow sending or failing storage. Tests drive the keyboard through globalThis.keyboard inside the
 * page, so movement and layout can be measured in the same frames. The numbers rest on a window
 * 844 high: a keyboard of 300 has its top edge at 844 - 300 = 544.
 */
import type { Page } from "@playwright/test";
import { expect, galleryTest as test } from "./fixtures";

const open = (page: Page, path: string) => page.goto(`/composer/${path}`);

const draft = (page: Page) => page.getByTestId("composer").getByRole("textbox");
const send = (page: Page) => page.getByRole("button", { name: "Send" });

/**
 * Positions count downwards from the top of the window. What the page publishes as data-covered on
 * its body becomes covered; without that attribute it is NaN, which fails the closeness checks.
 */
type Frame = { keyboardTop: number; top: number; bottom: number; covered: number };

/** Moves the keyboard and notes in every frame where it stands and where the element lies. */
function follow(page: Page, testId: string, height: number): Promise<Frame[]> {
  // The loop runs inside the page, since separate calls from the test process could not keep step
  // with single frames. evaluate hands over one argument, hence the array.
  return page.evaluate(
    async ([id, target]) => {
      const element = document.querySelector(`[data-testid="${id}"]`)!;
      const frames: Frame[] = [];
      let isMoving = true;
      // Assumes that the keyboard is down when the call begins.
      let keyboardTop = innerHeight;
      const stop = globalThis.keyboard.follow({
        onStep: (step, move) => {
          // The height that comes with onStart is passed over, so keyboardTop keeps its last value
          // until a later step reports a new one.
          if (step !== "onStart") keyboardTop = innerHeight - move.height;
        },
        onFocus: () => undefined,
      });
      void globalThis.keyboard.show(target, 250).then(() => (isMoving = false));
      // The flag is tested after a frame has been stored. When show resolves during the wait for a
      // frame, that frame is still measured, so the last entry shows the place of rest.
      while (isMoving) {
        await new Promise(requestAnimationFrame);
        const { top, bottom } = element.getBoundingClientRect();
        frames.push({ keyboardTop, top, bottom, covered: Number(document.body.dataset.covered) });
      }
      stop();
      return frames;
    },
    [testId, height] as const,
  );
}

test("the composer rides on the keyboard in every frame, and the messages know exactly what it covers", async ({
  page,
}) => {
  await open(page, "chat?keyboard=0&fresh=1");
  await expect(draft(page)).toBeEditable();
  const frames = await follow(page, "composer", 300);
  expect(frames.length).toBeGreaterThan(2);
  for (const { keyboardTop, top, bottom, covered } of frames) {
    // With 0 digits toBeCloseTo allows a difference of less than half a pixel, which leaves room
    // for fractions but not for lagging behind.
    expect(bottom).toBeCloseTo(keyboardTop, 0);
    expect(covered).toBeCloseTo(844 - top, 0);
  }

  await open(page, "chat?keyboard=0&fresh=1&bar=60");
  await expect(draft(page)).toBeEditable();
  const aboveBar = await follow(page, "composer", 300);
  // The bar doesn't lift the composer further: it still ends at 544. But covered now counts from
  // 844 - 60 = 784, so a composer whose top is at 484 covers 300, not 360.
  expect(aboveBar.at(-1)).toMatchObject({ bottom: 544 });
  for (const { top, covered } of aboveBar) expect(covered).toBeCloseTo(784 - top, 0);
});

test("a page ends at the keyboard in every frame, also when a chat that held it gives it back", async ({ page }) => {
  await open(page, "form");
  const field = page.getByRole("textbox");
  const bottomOfField = async () => (await field.boundingBox())!.y + (await field.boundingBox())!.height;
  await field.click();
  const frames = await follow(page, "page", 300);
  expect(frames.length).toBeGreaterThan(2);
  for (const { keyboardTop, bottom } of frames) expect(bottom).toBeCloseTo(keyboardTop, 0);
  expect(await bottomOfField()).toBeLessThan(544);

  // The keyboard goes down before the chat is entered, so that it next rises while the chat holds
  // it.
  await page.evaluate(() => globalThis.keyboard.hide(0));
  await page.getByRole("button", { name: "Enter a chat" }).click();
  await page.evaluate(() => globalThis.keyboard.show(300, 0));
  // With the chat in charge the page must not shrink, so the field stays partly below the
  // keyboard's edge at 544.
  expect(await bottomOfField()).toBeGreaterThan(544);
  await page.getByRole("button", { name: "Leave the chat" }).click();
  // The keyboard has not moved since; leaving the chat alone must make the page shrink again.
  await expect.poll(bottomOfField).toBeLessThan(544);
});

test("the field grows and shrinks with the text, up to its limit", async ({ page }) => {
  await open(page, "chat?fresh=1");
  const height = async () => (await draft(page).boundingBox())!.height;
  const heights = [];
  for (const lines of [1, 2, 5, 12, 3, 0]) {
    // Zero lines join to an empty text, which tests the way back to the smallest height.
    await draft(page).fill(Array.from({ length: lines }, (_, line) => `line ${line}`).join("\n"));
    heights.push(await height());
  }
  // One line takes 40 and each further one 20, so five take 40 + 4 × 20 = 120. Twelve would need
  // 260 but stop at the limit of 197. Three lines afterwards give 80, which shows that the field
  // also shrinks from its limit.
  expect(heights).toEqual([40, 60, 120, 197, 80, 40]);
});

test("what was typed and quoted is there after a restart", async ({ page }) => {
  await open(page, "phone");
  await expect(draft(page)).toBeEditable();
  await draft(page).pressSequentially("那我五点半就起来");
  // After this short time the app may be ended without losing the draft.
  await page.waitForTimeout(500);
  // Loading the page anew discards what it had in memory, so the text can come back only from
  // storage.
  await open(page, "phone?fresh=1");
  await expect(draft(page)).toHaveValue("那我五点半就起来");
  await expect(page.getByTestId("composer").getByText("明天早上六点提醒我？")).toBeVisible();
});

test("letters typed and photos prepared while a message leaves wait for the next one", async ({ page }) => {
  await open(page, "chat?fresh=1&send=slow");
  await draft(page).fill("Bread");
  await page.getByRole("button", { name: "Add an attachment" }).click();
  await page.getByText("Pick the harbour").click();
  await expect(page.getByText("harbour at dusk")).toBeVisible();

  // Nothing waits for the sending to end here: the following keys must reach the field while
  // "Bread" is still on its way.
  await send(page).click();
  await draft(page).press("End");
  await draft(page).pressSequentially(" and butter");
  await expect(page.getByTestId("sent")).toHaveText("Bread + harbour at dusk.jpg");
  // The field held "Bread and butter" when the message had left. The part that was sent is taken
  // away, and the space before the rest goes with it.
  await expect(draft(page)).toHaveValue("and butter");
  await expect(page.getByText("花园")).toBeVisible();
  // The match is exact because the list of sent messages also contains "harbour at dusk", as part
  // of a longer text.
  await expect(page.getByText("harbour at dusk", { exact: true })).toBeHidden();

  await send(page).click();
  await expect(page.getByTestId("sent")).toContainText("| and butter + 花园.png");
});

test("with the phone's storage failing nothing is sent, nothing is lost, and the user is told", async ({ page }) => {
  await open(page, "chat?fresh=1&storage=fails");
  await draft(page).fill("Don't lose this");
  await expect(page.getByText("Drafts can't be saved")).toBeVisible();
  await send(page).click();
  const toast = page.getByRole("alert").filter({ hasText: "Not sent. Your message is still here" });
  await expect(toast).toBeVisible();
  // Neither the keyboard nor the toast itself may hide the text that the toast is about.
  const { y, height } = (await toast.boundingBox())!;
  // The toast's lower edge must lie above the field's upper edge.
  expect(y + height).toBeLessThan((await draft(page).boundingBox())!.y);
  await expect(draft(page)).toHaveValue("Don't lose this");
  await expect(page.getByTestId("sent")).toHaveText("");
  // Nor may the toast hide what the user does next.
  await page.getByRole("button", { name: "Add an attachment" }).click();
  const menu = (await page.getByText("Pick the harbour").boundingBox())!;
  // The position is read anew at each try, while the height is the one measured before: the toast
  // is expected to move, not to change its size.
  await expect.poll(async () => (await toast.boundingBox())!.y + height).toBeLessThan(menu.y);
});

test("a longer text is edited above the keyboard, and one press confirms it once", async ({ page }) => {
  const device = await page.context().newCDPSession(page);
  // Set before the page opens, so that the layout has the 48 pixels at the bottom from its start.
  await device.send("Emulation.setSafeAreaInsetsOverride", { insets: { bottom: 48 } });
  await open(page, "editor");
  const field = page.getByRole("textbox", { name: "Message" });
  const bottomOfField = async () => (await field.boundingBox())!.y + (await field.boundingBox())!.height;
  await expect(field).toBeFocused();
  // Nor do the system's buttons cover it while there is no keyboard.
  await expect.poll(bottomOfField).toBeLessThan(844 - 48);
  // Puts the cursor behind the existing text, so that the new word is added at its end.
  await field.press("Control+End");
  await field.pressSequentially(" Tomorrow.  ");
  await expect.poll(bottomOfField).toBeLessThan(544);
  await page.getByRole("button", { name: "Save" }).click();
  // The s flag lets the dot cross line breaks, and the anchors demand both the old beginning and
  // the new end. Spaces typed after the full stop may stay or go.
  await expect(page.getByTestId("confirmed")).toHaveText(/^Green apples.* Tomorrow\.\s*$/s);
});

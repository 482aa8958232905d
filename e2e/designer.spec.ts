/*
 * Follows a skin through its designer: a wish starts a run, which changes the project stored on
 * the server, checks it and ends as done, stopped, interrupted or failed. The tests use the text
 * "Checking: " as the mark that a run is under way, then disturb it there by a restart, a rival
 * write, a dead network or a deletion. They compare what the page says with the server's own
 * record of the skin.
 */
import type { Page } from "@playwright/test";
import type { TestServer } from "../server";
import { button, expect, goToChats, ordersTrouble, test } from "./fixtures";
import { openSkins, restartApp, signIn } from "./openChat";

// A device draws every page of a skin before the skin counts as finished, and other tests may be doing the same.
const patience = { timeout: 120_000 };

/** A new user who has created a skin and opened its designer. */
async function openDesigner(page: Page, server: TestServer) {
  const account = server.control.createAccount({ preferred_name: "Ada" });
  server.control.publishSettings({ contact: { skinStudioEntryVisible: true } }, account.userId);
  await signIn(page, server, account);
  await page.goto("/");
  await goToChats(page);
  await openSkins(page);
  await button(page, "Create a skin").click();
  await page.getByRole("textbox").fill("Rainy window");
  await button(page, "Create").click();
  await expect(page.getByText("Such as “Make it green")).toBeVisible();
  // Functions, not values: each call reads the server's current record, so a test can compare
  // before and after. The first record is taken, which fits a new user with one skin.
  const skin = () => server.control.records(account.userId, "ui_skins")[0]!;
  return { ...account, skin, files: () => (JSON.parse(skin().project_json) as { files: object }).files };
}

async function wish(page: Page, text: string): Promise<void> {
  await page.getByRole("textbox").fill(text);
  await button(page, "Send").click();
}

/**
 * The colour must be written as the browser computes it, such as "rgb(237, 242, 247)"; a hex value
 * would never match.
 */
const wears = (page: Page, color: string) =>
  page.evaluate(
    (wanted) =>
      Array.from(document.querySelectorAll("div"), (one) => getComputedStyle(one).backgroundColor).includes(wanted),
    color,
  );

test("a wish is asked about, fulfilled step by step, looked at and put on", async ({ page, server }) => {
  await openDesigner(page, server);
  await wish(page, "Surprise me");
  // The run puts a question first, and goes on after the answers have been confirmed below.
  await page.getByRole("radio", { name: "Seaside" }).click(patience);
  await page.getByRole("checkbox", { name: "Rounder corners" }).click();
  await button(page, "That's it").click();
  await expect(page.getByText("Answered")).toBeVisible();
  await expect(page.getByText("Got to know the skin")).toBeVisible(patience);
  await expect(page.getByText("Changed: Colours and fonts, Messages")).toBeVisible(patience);
  await expect(button(page, "View image Chat · 390 × 844")).toBeVisible(patience);
  await expect(page.getByText("Done! Tap “Preview”")).toBeVisible();

  await button(page, "Preview").click();
  // The button becomes usable when its picture is ready, so this waits for the preview to be drawn
  // before the skin is put on.
  await expect(button(page, "View image Contacts")).toBeEnabled(patience);
  await button(page, "Use this skin").click();
  await expect(button(page, "In use").last()).toBeDisabled();
  // The button's label alone would not show that the app has changed its looks, so the colour on
  // the page is checked too.
  await expect.poll(() => wears(page, "rgb(237, 242, 247)")).toBe(true);
});

test("a run outlives the app's end, and never writes over another device's work", async ({ page, server }) => {
  const { control } = server;
  const { userId, skin, files } = await openDesigner(page, server);
  await wish(page, "Make it green");
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // Ends the app in the middle of the run. The skin must later be found with its work marked as
  // interrupted and open to being continued.
  await restartApp(page);
  await openSkins(page);
  await button(page, "Design “Rainy window”").click();
  await expect(page.getByText("Interrupted").last()).toBeVisible();

  await button(page, "Go on designing").click();
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // Read while the resumed run is at work, so the write below overtakes the state that the run
  // builds on.
  const { project_json, revision } = skin();
  const project = JSON.parse(project_json) as { files: object };
  const changed = JSON.stringify({ ...project, files: { ...project.files, "other.ts": "export {};" } });
  // Acts as another device that saved first: the same project with one more file, and the next
  // revision. The revision is a text, so it is turned into a number before adding; "7" becomes
  // "8", not "71".
  control.write(userId, { ui_skins: [{ ...skin(), revision: String(Number(revision) + 1), project_json: changed }] });
  await expect(page.getByText("It didn't work out")).toBeVisible(patience);
  // The run has to fail rather than save its older copy, which would have dropped this file.
  expect(Object.keys(files())).toContain("other.ts");
  // The next attempt starts from the other device's version, so at the end both its file and the
  // run's palette are there.
  await button(page, "Go on designing").click();
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // The question whether to stop the work disappears once the work is done.
  await button(page, "Back").click();
  await expect(button(page, "Stop and leave")).toBeVisible();
  await expect(button(page, "Stop and leave")).toBeHidden(patience);
  await expect(page.getByText("Done! Tap “Preview”")).toBeVisible(patience);
  expect(Object.keys(files())).toEqual(expect.arrayContaining(["other.ts", "palette.ts"]));
});

test("nobody is held on the page by a dead network, nor after their session has ended", async ({ page, server }) => {
  ordersTrouble();
  const { userId } = await openDesigner(page, server);
  // The handler neither answers nor passes the request on, so the app waits for a reply that
  // doesn't come.
  await page.route("**/StopSkinAgent", () => undefined);
  await wish(page, "Make it green");
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // Slows the check down, so that it still runs when the app stops waiting for the server's answer.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: 6 });
  await button(page, "Back").click();
  await button(page, "Stop and leave").click();
  // The first choice waits for the server; the way out that doesn't depend on it is pressed next.
  await expect(button(page, "Stopping…")).toBeDisabled();
  await button(page, "Leave anyway").click();
  // Back to full speed, or the second run would take needlessly long.
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: 1 });

  await button(page, "Design “Rainy window”").click();
  await button(page, "Go on designing").click();
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // Ends the session while a run is under way. The sign-in page must appear without the question
  // about stopping the work.
  server.control.closeSockets(userId, 1008, "session_replaced");
  await expect(page.getByRole("textbox", { name: "Password" })).toBeVisible();
});

test("a stopped run leaves a finished skin finished, and a skin deleted meanwhile holds nobody on its page", async ({
  page,
  server,
}) => {
  const account = await openDesigner(page, server);
  const { control } = server;
  // Kept as text, so that the comparison after the stop covers the whole project to the letter.
  const finished = account.skin().project_json;
  await wish(page, "Make it green");
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // Shows that the run has already changed the stored project. Without this, finding the old one
  // later could simply mean that nothing had been written.
  expect(account.skin().project_json).not.toBe(finished);

  await button(page, "Back").click();
  await button(page, "Stop and leave").click();
  // The skin can be used again once the stop has restored it, so the record is compared after this
  // wait.
  await expect(button(page, "Use “Rainy window”")).toBeEnabled(patience);
  expect(account.skin().project_json).toBe(finished);

  // The skin is deleted on another device while the designer works: the page says so and leads back.
  await button(page, "Design “Rainy window”").click();
  await wish(page, "Make it blue");
  await expect(page.getByText(/^Checking: /)).toBeVisible(patience);
  // The third argument names the records to delete. The id is read from the server just before,
  // while the skin still exists.
  control.write(account.userId, {}, { ui_skins: [account.skin().id] });
  await expect(page.getByText("This skin can't be found")).toBeVisible();
  // One press is enough here: with the skin gone, the question about stopping must not stand in
  // the way.
  await button(page, "Back").click();
  await expect(page.getByTestId("system-skin-settings")).toBeVisible();
});

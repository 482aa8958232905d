/*
 * Checks that the app starts from what it has stored when the line is slow, the server is away or
 * its databases are hard to get at. The tests share a pattern: a first visit with a working server
 * fills the storage, then the conditions worsen and the page loads again. Waiting for a known text
 * before that step matters, as it shows that the data has arrived. What appears while the server
 * is away must come from the device.
 */
import type { Page } from "@playwright/test";
import { button, expect, ordersTrouble, said, talkTo, test } from "./fixtures";
import { signIn } from "./openChat";
import { slowLine } from "./slowLine";

/**
 * Serves as the sign that the main screen stands, and as the way back to it.
 */
const phone = (page: Page) => page.getByRole("tab", { name: "Chats" });

/** Every error message that the page has shown since it opened. */
const complaints = (page: Page) => page.evaluate(() => (globalThis as { complaints?: string[] }).complaints);

/**
 * Must be called before the page is opened. The script runs in each document before the app's own
 * code, so every load begins with an empty list.
 */
async function noteComplaints(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const noted: string[] = [];
    Object.assign(globalThis, { complaints: noted });
    const look = () => {
      // The dot stops at line breaks, so the match is the whole line around the telling words.
      // Before there is a body the text is empty and nothing is noted.
      const [trouble] = /.*(can't|couldn't|try again).*/i.exec(document.body?.innerText ?? "") ?? [];
      if (trouble && !noted.includes(trouble)) noted.push(trouble);
    };
    // Watching changes also catches a message that vanishes before the test looks. The observer
    // sits on the document because the body doesn't exist yet.
    new MutationObserver(look).observe(document, { subtree: true, childList: true, characterData: true });
  });
}

/** All buttons and tabs, with their positions. */
const buttons = (page: Page) =>
  page.locator("[role=button], [role=tab]").evaluateAll((all) =>
    all.map((one) => {
      // Rounding keeps fractions of a pixel from counting as a move.
      const { x, y } = one.getBoundingClientRect();
      return `${one.getAttribute("aria-label") ?? one.textContent} ${Math.round(x)} ${Math.round(y)}`;
    }),
  );

for (const ms of [150, 6_000]) {
  test(`on a line of ${ms} ms the app opens as it was, blames nobody, and does what is asked right after the start`, async ({
    page,
    server,
  }) => {
    const line = await slowLine(server);
    // The browser talks to the server through the line, whose delay can be changed while the test
    // runs.
    await talkTo(page.context(), line);
    await noteComplaints(page);
    const { userId, ...account } = server.control.createAccount({ preferred_name: "Ada" });
    server.control.publishSettings({ contact: { showSocialEntry: true } }, userId);
    server.control.addBeing(userId, { name: "Mira" });
    const friend = server.control.createAccount({ preferred_name: "Bo" });
    const talk = server.control.befriend(userId, friend.userId);
    server.control.writeSocially(friend.userId, talk, "Hi Ada");
    await signIn(page, server, account);
    await page.goto("/");
    await page.getByText("Hi Ada").waitFor();

    // Slowed only now, so that the first visit isn't delayed and the reload is.
    line.ms = ms;
    await page.reload();
    await expect(phone(page)).toBeVisible();
    const atFirst = await buttons(page);
    // The tab that depends on a setting must be there at once, not slip in when the server
    // answers.
    expect(atFirst.join()).toContain("Plaza");
    await page.getByRole("tab", { name: "Me" }).click();
    await page.getByText("Wallet").click();
    await expect(page.getByText("1000", { exact: true })).toBeVisible();
    await button(page, "Back").click();
    await phone(page).click();
    // Same buttons, same order, same places: nothing may have jumped under the user's finger since
    // the start.
    await expect.poll(() => buttons(page)).toEqual(atFirst);

    // Loads once more, so that opening a chat and sending fall into the slow start as well.
    await page.reload();
    await page.getByText("Mira").click();
    await page.getByRole("textbox").fill("Good morning");
    await button(page, "Send").click();
    // The message counts when the server has it, and it must have it once.
    await expect.poll(() => server.control.received("SendPhoneMessage", userId).length).toBe(1);
    await expect(said(page, "Good morning")).toBeVisible();
    expect(await complaints(page)).toEqual([]);
    line.close();
  });
}

test("a server that comes back after the start is there at the next press, and soon by itself", async ({
  page,
  server,
}) => {
  ordersTrouble();
  const { userId, ...account } = server.control.createAccount();
  server.control.publishSettings({ contact: { showSocialEntry: true } }, userId);
  const friend = server.control.createAccount({ preferred_name: "Bo" });
  server.control.befriend(userId, friend.userId);
  server.control.publishPost(friend.userId, "The sea is calm today");
  await signIn(page, server, account);
  await page.goto("/");
  await expect(page.getByRole("tab", { name: "Plaza" })).toBeVisible();

  await server.goAway();
  await page.reload();
  await page.getByRole("tab", { name: "Plaza" }).click();
  await expect(button(page, "Try again")).toBeVisible();
  await server.comeBack();
  await button(page, "Try again").click();
  // The short limit asks that the press itself brings the posts.
  await expect(page.getByText("The sea is calm today")).toBeVisible({ timeout: 5_000 });

  await server.goAway();
  await page.reload();
  await expect(phone(page)).toBeVisible();
  await server.comeBack();
  // Added after the server's return, so the name can't come from storage. Nothing is pressed in
  // this round: the app has to reconnect by itself, within 15 seconds.
  server.control.addBeing(userId, { name: "Newcomer" });
  await expect(page.getByText("Newcomer")).toBeVisible({ timeout: 15_000 });
});

test("a page whose databases another one still holds waits for them, and finds everything", async ({
  page,
  context,
  server,
}) => {
  const { userId, ...account } = server.control.createAccount();
  server.control.addBeing(userId, { name: "Mira" });
  await signIn(page, server, account);
  await page.goto("/");
  await page.getByText("Mira").waitFor();
  // With the server away the second page can find Mira only in the databases.
  await server.goAway();
  const next = await context.newPage();
  await next.goto("/");
  // Keeps both pages open for a while, so that the new one really meets databases that are in use;
  // closing the first then releases them.
  await next.waitForTimeout(2_000);
  await page.close();
  await expect(next.getByText("Mira")).toBeVisible();
  await server.comeBack();
});

test.describe("after a first visit that was cut off", () => {
  test.use({ allowedComplaint: /bad digest/ });

  test("the databases still find room to write", async ({ page, server }) => {
    const { userId, ...account } = server.control.createAccount();
    server.control.addBeing(userId, { name: "Mira" });
    // An empty page of the same origin gives access to the app's storage without starting the app.
    await page.route("**/blank", (route) => route.fulfill({ contentType: "text/html", body: "" }));
    await page.goto("/blank");
    await page.evaluate(async () => {
      // Leaves the folder in the state of an interrupted first visit: it exists, but holds a
      // single file.
      const folder = await (await navigator.storage.getDirectory()).getDirectoryHandle("expo-sqlite", { create: true });
      await folder.getFileHandle("the only one", { create: true });
    });
    await signIn(page, server, account);
    await page.goto("/");
    await page.getByText("Mira").waitFor();
    // Seeing Mira before proves little, as she may have come from the server. Seeing her after
    // this reload proves that she was written down.
    await server.goAway();
    await page.reload();
    await expect(page.getByText("Mira")).toBeVisible();
    await server.comeBack();
  });
});

import type { Page } from "@playwright/test";
import type { TestServer } from "../server";
import { button, expect, goToChats, ordersTrouble, test } from "./fixtures";
import { openChat, openSkins, signIn } from "./openChat";

async function openSettings(page: Page, server: TestServer) {
  const account = server.control.createAccount({ preferred_name: "Ada", time_zone: "Asia/Shanghai" });
  await signIn(page, server, account);
  await page.goto("/");
  await goToChats(page);
  await button(page, "Open your chats").click();
  await button(page, "Ada").click();
  await page.getByRole("menuitem", { name: "Settings" }).click();
  return { ...account, user: () => server.control.records(account.userId, "users")[0]! };
}

test("a changed profile is kept only when the user says so", async ({ page, server }) => {
  ordersTrouble();
  const { user } = await openSettings(page, server);
  await button(page, "Ada").last().click();
  await page.getByRole("textbox", { name: "Name" }).fill("Grace");
  await button(page, "Back").click();
  await button(page, "Leave without saving").click();
  await expect(page.getByText("Edit your profile")).toBeVisible();
  expect(user().preferred_name).toBe("Ada");

  await button(page, "Ada").last().click();
  const aboutYou = page.getByRole("textbox", { name: "About you" });
  const sheet = page.getByRole("dialog");
  await aboutYou.click();
  await sheet.getByRole("textbox").fill("Never mind.");
  await button(page, "Cancel").click();
  await button(page, "Discard").click();
  await expect(sheet).toHaveCount(0);
  await aboutYou.click();
  await expect(sheet.getByRole("textbox")).toHaveValue("");
  await sheet.getByRole("textbox").fill("I like short answers.");
  await button(page, "Confirm").click();
  await expect(sheet).toHaveCount(0);
  await button(page, "Avatar & frame").click();
  await button(page, "Change photo").click();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "library" }).click();
  await (await chooser).setFiles({ name: "me.png", mimeType: "image/png", buffer: await page.screenshot() });
  await button(page, "Done").click();
  await expect(sheet).toHaveCount(0);
  server.control.fault({ at: "UpdateUserPersonalization", does: "refuse", code: "internal" });
  await button(page, "Back").click();
  await button(page, "Save and leave").click();
  await expect(page.getByText("Your profile couldn't be saved")).toBeVisible();
  await button(page, "Save and leave").click();
  await expect(page.getByText("Edit your profile")).toBeVisible();
  expect(user()).toMatchObject({ preference_text: "I like short answers.", avatar_ref: expect.stringMatching(/./) });
});

test("a name from before names were short may stay, and one that can't be taken says why", async ({ page, server }) => {
  const longName = "Ada Augusta ".repeat(6).trim();
  const { user, userId } = await openSettings(page, server);
  server.control.write(userId, { users: [{ ...user(), preferred_name: longName }] });
  await button(page, longName).last().click();
  const name = page.getByRole("textbox", { name: "Name" });
  await name.press("End");
  await name.press("Backspace");
  await expect(page.getByText("Up to 24 characters")).toBeVisible();
  await expect(button(page, "Save profile")).toBeDisabled();
  await name.press("a");
  await page.getByRole("textbox", { name: "About you" }).click();
  await page.getByRole("dialog").getByRole("textbox").fill("I like short answers.");
  await button(page, "Confirm").click();
  await button(page, "Save profile").click();
  await expect.poll(user).toMatchObject({ preferred_name: longName, preference_text: "I like short answers." });
});

test("two taps that come before anything is drawn open a page once", async ({ page, server }) => {
  await openSettings(page, server);
  await page.getByRole("button", { name: "Account & security" }).evaluate((row: HTMLElement) => {
    row.click();
    row.click();
  });
  await expect(page.getByText("Delete account")).toBeVisible();
  await button(page, "Back").click();
  await expect(page.getByText("Edit your profile")).toBeVisible();
});

test("a double tap's second half presses nothing on the page that the first one has opened", async ({
  page,
  server,
}) => {
  const account = server.control.createAccount();
  const contact = { skinStudioEntryVisible: true, invitationGrowthEnabled: true };
  server.control.publishSettings({ contact }, account.userId);
  await signIn(page, server, account);
  await page.goto("/");
  await page.getByRole("tab", { name: "Me" }).click();
  // Where this row lies, the next page has the button for a new skin.
  const row = await page.getByRole("button", { name: "Skins" }).boundingBox();
  await page.evaluate(
    async ([x, y]) => {
      const tap = () => {
        const touch = { bubbles: true, clientX: x, clientY: y, buttons: 1 };
        const found = document.elementFromPoint(x, y)!;
        for (const type of ["mousedown", "mouseup", "click"]) found.dispatchEvent(new MouseEvent(type, touch));
      };
      tap();
      while (!document.body.innerText.includes("Create a skin")) await new Promise(requestAnimationFrame);
      tap();
    },
    [row!.x + row!.width / 2, row!.y + row!.height / 2] as const,
  );
  const name = page.getByRole("dialog").getByRole("textbox");
  await page.waitForTimeout(500);
  await expect(name).toHaveCount(0);
  await button(page, "Create a skin").click();
  await expect(name).toBeVisible();
});

test("chats are read as large as the user has chosen, once they are done choosing", async ({ page, server }) => {
  const { userId } = await openChat(page, server, ["Hello", "Good evening"]);
  server.control.publishSettings({ contact: { skinStudioEntryVisible: true } }, userId);
  const size = (text: string) =>
    page
      .getByText(text)
      .filter({ visible: true })
      .evaluate((line) => parseFloat(getComputedStyle(line).fontSize));
  const before = await size("Good evening");
  const choose = async (leave: string) => {
    await openSkins(page);
    await button(page, "Chat text size").click();
    const track = (await page.getByRole("slider").boundingBox())!;
    await page.mouse.click(track.x + track.width - 2, track.y + track.height / 2);
    await button(page, leave).last().click();
    await button(page, "Back").last().click();
  };
  await choose("Back");
  expect(await size("Good evening")).toBe(before);
  await choose("Done");
  const chosen = await size("Good evening");
  expect(chosen).toBeGreaterThan(before * 1.1);
  await page.reload();
  await expect(page.getByText("Good evening")).toBeVisible();
  expect(await size("Good evening")).toBe(chosen);
});

test("the time zone changes at once, and then not again for a while", async ({ page, server }) => {
  const { user } = await openSettings(page, server);
  await button(page, "Ada").last().click();
  await page.getByRole("button", { name: /^Time zone/ }).click();
  await page.getByRole("textbox", { name: "Search" }).fill("new york");
  await page.getByRole("radio", { name: "America/New York" }).click();
  await button(page, "Save time zone").click();
  await button(page, "Time zone: America/New York UTC-5").click();
  expect(user().time_zone).toBe("America/New_York");
  await page.getByRole("radio", { name: "Africa/Accra" }).click();
  await button(page, "Save time zone").click();
  await expect(page.getByText(/^You can change it again in \d+ /)).toBeVisible();
  await expect(button(page, "Save time zone")).toBeDisabled();
});

/** Whether the text stands in any file that the browser keeps for the app. */
const isStored = (page: Page, text: string) =>
  page.evaluate(async (wanted) => {
    async function holds(folder: FileSystemDirectoryHandle): Promise<boolean> {
      for await (const entry of folder.values()) {
        if (entry instanceof FileSystemDirectoryHandle ? await holds(entry) : await isIn(entry)) return true;
      }
      return false;
    }
    const isIn = async (file: FileSystemHandle) =>
      (await (await (file as FileSystemFileHandle).getFile()).text()).includes(wanted);
    return holds(await navigator.storage.getDirectory());
  }, text);

test("an account is deleted with its password only, and is gone from the device", async ({ page, server }) => {
  ordersTrouble();
  const { password } = await openSettings(page, server);
  const secret = "Nobody else may read this. ";
  await button(page, "Back").click();
  await page.getByRole("textbox").fill(secret.repeat(100));
  // A file that is being written can't be read.
  await expect(async () => expect(await isStored(page, secret)).toBe(true)).toPass();
  await page.getByRole("textbox").fill("Never mind");
  await button(page, "Open your chats").click();
  await button(page, "Ada").click();
  await page.getByRole("menuitem", { name: "Settings" }).click();
  await button(page, "Account & security").click();
  await button(page, "Delete account").click();
  for (const attempt of ["wrong", password]) {
    await page.getByRole("textbox", { name: "Password" }).fill(attempt);
    await button(page, "Continue").click();
    await button(page, "Delete forever").click();
    if (attempt === "wrong") await expect(page.getByText("Wrong account or password.")).toBeVisible();
  }
  await expect(page.getByText("There you are")).toBeVisible();
  await expect(async () => expect(await isStored(page, secret)).toBe(false)).toPass({ timeout: 20_000 });
  await page.reload();
  await expect(page.getByText("There you are")).toBeVisible();
});

import type { Page, Route } from "@playwright/test";
import type { TestServer } from "../server";
import { button, expect, goToChats, holdUp, loseAnswer, ordersTrouble, said, test } from "./fixtures";
import { signIn } from "./openChat";

/*
 * People who don't wait: they leave in the middle, come back, go on elsewhere, on a slow line. What they have typed,
 * chosen or paid for is still there.
 */

async function open(page: Page, server: TestServer) {
  const account = server.control.createAccount({ preferred_name: "Ada", time_zone: "Asia/Shanghai" });
  const { userId } = account;
  server.control.publishSettings({ contact: { shapeEnabled: true } }, userId);
  const mira = server.control.addBeing(userId, { name: "Mira" });
  await signIn(page, server, account);
  await page.goto("/");
  await page.getByRole("tab", { name: "Me" }).click();
  const being = () => server.control.records(userId, "beings").find(({ id }) => id === mira.id)!;
  const user = () => server.control.records(userId, "users")[0]!;
  return { userId, mira, being, user, received: (name: string) => server.control.received(name, userId) };
}

const showMe = (page: Page) => page.getByText("Edit profile").click();

test("a profile is left while it is saved, and told of wherever its owner is when that fails", async ({
  page,
  server,
}) => {
  ordersTrouble();
  const { user, received } = await open(page, server);
  await showMe(page);
  const name = page.getByRole("textbox", { name: "Name" });
  await name.fill("Grace");
  server.control.fault({ at: "UpdateUserPersonalization", does: "delay", ms: 1_500 });
  await button(page, "Save profile").click();
  await name.fill("Grace H.");
  await expect.poll(() => user().preferred_name).toBe("Grace");
  await expect(button(page, "Save profile")).toBeEnabled();
  await expect(name).toHaveValue("Grace H.");

  const delay = async (route: Route) => {
    await page.waitForTimeout(1_000);
    await route.continue();
  };
  await page.route("**/UpdateUserPersonalization", delay, { times: 1 });
  server.control.fault({ at: "UpdateUserPersonalization", does: "refuse", code: "internal" });
  await button(page, "Save profile").click();
  await button(page, "Back").last().click();
  await button(page, "Manage beings").click();
  await expect(page.getByText("Your changes are still there.")).toBeVisible();
  await button(page, "Show me").click();
  await expect(name).toHaveValue("Grace H.");
  await button(page, "Save profile").click();
  await expect(button(page, "Save profile")).toHaveCount(0);
  expect(user().preferred_name).toBe("Grace H.");
  expect(received("UpdateUserPersonalization")).toHaveLength(2);
});

test("how often a being writes and what it remembers are changed side by side", async ({ page, server }) => {
  const { being } = await open(page, server);
  await button(page, "Manage beings").click();
  await button(page, "Edit Mira").click();
  await page.getByRole("radio", { name: "Frequent" }).click();
  await button(page, "See their memories").click();
  await page.getByRole("textbox").fill("Please call me Captain");
  await button(page, "Send").click();
  await button(page, "Change it").click();
  await expect(page.getByText("Done, it's changed.")).toBeVisible();
  await button(page, "Back").last().click();
  await button(page, "Save being").click();
  await expect(page.getByText("My beings")).toBeVisible();
  expect(being().custom_instruction).toMatch(/Captain/);
  expect(being().custom_instruction).toMatch(/frequency/i);
});

test("who goes on to another being while the first is saved has changed both", async ({ page, server }) => {
  const { userId, being } = await open(page, server);
  await button(page, "Manage beings").click();
  const chooseFrequent = async (name: string) => {
    await button(page, `Edit ${name}`).click();
    await page.getByRole("radio", { name: "Frequent" }).click();
    await button(page, "Save being").click();
  };
  server.control.fault({ at: "UpdateBeing", does: "delay", ms: 2_000 });
  await chooseFrequent("Mira");
  await button(page, "Back").last().click();
  await chooseFrequent("Lumi");
  await expect(button(page, "Edit Lumi")).toBeVisible();
  const lumi = server.control.records(userId, "beings").find(({ name }) => name === "Lumi");
  expect([being().custom_instruction, lumi?.custom_instruction]).toEqual([
    expect.stringContaining("Frequent"),
    expect.stringContaining("Frequent"),
  ]);
});

test("a test that a being takes goes on without its page, and is paid for once", async ({ page, server }) => {
  const { received } = await open(page, server);
  await button(page, "Manage beings").click();
  await button(page, "See their memories: Mira").click();
  await page.getByRole("tab", { name: "Personality" }).click();
  const finishTest = await holdUp(page, "AssessBeingPersonality");
  await button(page, "Ask Mira to take the test").click();
  await button(page, "Start").click();
  await button(page, "Back").last().click();
  await button(page, "See their memories: Mira").click();
  await page.getByRole("tab", { name: "Personality" }).click();
  await expect(page.getByRole("button", { name: "Mira is answering…" })).toBeDisabled();
  await button(page, "Back").last().click();
  finishTest();
  await expect(page.getByText("Mira has finished the test")).toBeVisible();
  await button(page, "Show me").click();
  await expect(button(page, "Share a poster")).toBeVisible();
  expect(received("AssessBeingPersonality")).toHaveLength(1);
});

test("files are read without their page, and what was chosen from them waits", async ({ page, server }) => {
  const { received } = await open(page, server);
  const choose = async (name: string, file: { name: string; mimeType: string; text: string }) => {
    const chooser = page.waitForEvent("filechooser");
    await button(page, name).click();
    await (await chooser).setFiles({ ...file, buffer: Buffer.from(file.text) });
  };
  await goToChats(page);
  await button(page, "Open your chats").click();
  await button(page, "Import").click();
  await button(page, "Character document").click();
  const text = "# Juno\n\nJuno repairs clocks that run backwards.";
  const finishReading = await holdUp(page, "PreviewPersonaImport");
  await choose("Choose a document", { name: "juno.md", mimeType: "text/markdown", text });
  await expect(page.getByText(/^Reading/).first()).toBeVisible();
  await button(page, "Back").last().click();
  await button(page, "Character document").click();
  await expect(page.getByRole("button", { name: "Choose a document" })).toHaveCount(0);
  await button(page, "Back").last().click();
  finishReading();
  await expect(page.getByText("“juno.md” has been read")).toBeVisible();

  await button(page, "Chat history").click();
  const chat = (name: string) => ({
    name,
    chat_messages: [{ sender: "human", text: `About ${name}`, created_at: "2023-11-14T22:13:20Z" }],
  });
  const chats = JSON.stringify([chat("Dinner"), chat("Lisbon")]);
  const finishPreview = await holdUp(page, "PreviewChatImport");
  await choose("Choose a file", { name: "chats.json", mimeType: "application/json", text: chats });
  await button(page, "Back").last().click();
  finishPreview();
  await expect(page.getByText("“chats.json” has been read")).toBeVisible();
  await button(page, "Chat history").click();
  await button(page, "“chats.json” has been read").click();
  await page.getByRole("checkbox", { name: "Lisbon" }).click();
  await button(page, "Back").last().click();
  await button(page, "“chats.json” has been read").click();
  await expect(page.getByRole("checkbox", { name: "Lisbon" })).not.toBeChecked();
  await expect(page.getByRole("checkbox", { name: "Dinner" })).toBeChecked();

  await button(page, "Back").last().click();
  await button(page, "Back").last().click();
  await button(page, "Character document").click();
  await button(page, "“juno.md” has been read").click();
  await expect(page.getByRole("textbox", { name: /^Name/ })).toHaveValue("Juno");
  expect(received("PreviewPersonaImport")).toHaveLength(1);
});

test("a keepsake keeps its day and its switches, also over a broken line", async ({ page, server }) => {
  ordersTrouble();
  const { userId, mira, received } = await open(page, server);
  const growth = { enrolled: true, versionId: "first", level: 5, seenUpgradeLevel: 5 };
  server.control.addChat(userId, mira.id, ["Do you like the sea?", "I do, in the evening."]);
  server.control.setGrowth(userId, { ...growth, availableAssetKeys: ["quote-note"] });
  await button(page, "Keepsakes").click();
  await button(page, "Make your first keepsake").click();
  await page.getByRole("radio", { name: "Mira" }).click();
  await button(page, "Choose dates").click();
  const today = new Date(Date.now() + 8 * 3_600_000).toISOString().slice(0, 10);
  await button(page, today).click();
  await button(page, "Apply").click();
  await page.getByRole("checkbox").filter({ hasText: "in the evening" }).click();
  await button(page, "Preview").click();
  await button(page, "Messages").click();
  await expect(button(page, "Choose dates")).toHaveText(new RegExp(today));
  await button(page, "Preview").click();
  await button(page, "Save").click();
  await expect(page.getByText("Saved", { exact: true })).toBeVisible();

  await button(page, "Edit").click();
  await button(page, "Title and details").click();
  await page.getByRole("switch", { name: "Show names" }).click();
  await button(page, "Close").last().click();
  server.control.fault({ at: "SaveChatKeepsake", does: "refuse", code: "unavailable", times: 3 });
  await button(page, "Save").click();
  await expect(button(page, "Save")).toBeEnabled();
  server.control.clearFaults();
  await button(page, "Save").click();
  await expect(page.getByText("Saved", { exact: true })).toBeVisible();
  const saved = received("SaveChatKeepsake").at(-1)?.content as { work: { privacy: { names?: boolean } } };
  expect(saved.work.privacy.names).toBe(true);
});

test("messages whose keeping got no answer are kept once, even if they are chosen anew", async ({ page, server }) => {
  ordersTrouble();
  const { userId, mira, received } = await open(page, server);
  server.control.setGrowth(userId, { enrolled: true, versionId: "first", level: 5, seenUpgradeLevel: 5 });
  await page.getByRole("tab", { name: "Chats" }).click();
  await server.control.writeOnPhone(userId, mira.id, { bubbles: ["I saw a heron!"], pace: 60 });
  await button(page, "Mira").last().click();
  const keep = async () => {
    await said(page, "I saw a heron!").dblclick();
    await page.getByRole("menuitem", { name: "Select more" }).click();
    await button(page, "Keep").click();
  };
  // The app repeats this call by itself once.
  for (let call = 0; call < 2; call++) await loseAnswer(page, "SaveForwardedMessages");
  await keep();
  const failure = page.getByText(/^Couldn't keep/);
  await expect(failure).toBeVisible();
  await button(page, "Cancel").last().click();
  await keep();
  await expect(button(page, "Kept")).toBeVisible();
  await expect(failure).toHaveCount(0, { timeout: 3_000 });
  const ids = received("SaveForwardedMessages").map(({ content }) => (content as { id: string }).id);
  expect(new Set(ids).size).toBe(1);
});

test("an account that the website says nothing of moves over as well", async ({ page, server }) => {
  const values = { preferred_name: "Ada", legacy_account: true, app_onboarding_completed_at: 0 };
  const account = server.control.createAccount(values);
  server.control.withoutWebsite(account.userId);
  await page.goto("/");
  await page.getByText("Email", { exact: true }).click();
  await page.getByRole("textbox", { name: "Email" }).fill(account.email);
  await page.getByRole("textbox", { name: "Password" }).fill(account.password);
  await button(page, "Sign in").click();
  await button(page, "Continue").click();
  await button(page, "Next: your preferences").click();
  // The app stores the step a moment later.
  await page.waitForFunction(() => /step\W+preference/.test(JSON.stringify(localStorage)));
  await page.reload();
  await button(page, "Continue").click();
  await button(page, "Start").click();
  await expect(page.getByText("I'm all ears, Ada")).toBeVisible();
});

test("whoever reloads the page while a code is on its way learns when the next can be had", async ({
  page,
  server,
}) => {
  await page.goto("/");
  await button(page, "Sign up").click();
  const number = page.getByRole("textbox", { name: "Phone number" });
  await number.fill("13800138999");
  await button(page, "Send code").click();
  await expect.poll(() => server.control.code("+8613800138999")).toBeTruthy();
  await page.reload();
  await button(page, "Sign up").click();
  await number.fill("13800138999");
  await expect(page.getByRole("button", { name: /^\d+s$/ })).toBeDisabled();
});

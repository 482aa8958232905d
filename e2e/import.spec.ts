import type { Page } from "@playwright/test";
import type { TestServer } from "../server";
import { button, expect, goToChats, said, test } from "./fixtures";
import { signIn } from "./openChat";

async function open(page: Page, server: TestServer) {
  const { userId, ...account } = server.control.createAccount({ preferred_name: "Ada", time_zone: "Asia/Shanghai" });
  await signIn(page, server, account);
  await page.goto("/");
  return userId;
}

async function choose(page: Page, name: string, file: { name: string; mimeType: string; text: string }) {
  const chooser = page.waitForEvent("filechooser");
  await button(page, name).click();
  await (await chooser).setFiles({ ...file, buffer: Buffer.from(file.text) });
}

test("a character is met, and a document becomes another", async ({ page, server }) => {
  const userId = await open(page, server);
  await button(page, "Meet a new being").first().click();
  await button(page, "Kestin").click();
  await page.getByRole("textbox", { name: /Anything to add/ }).fill("Call me Nan.");
  await button(page, "Start").click();
  await page.waitForURL(/phone\/chat/);
  const created = server.control.received().findLast(({ name }) => name === "CreateBeing")?.content;
  expect(created).toMatchObject({ name: "Kestin", officialCharacterId: "kestin" });
  expect(JSON.stringify(created)).toContain("Call me Nan.");
  server.control.scriptPhone(userId, { bubbles: ["As the lamp is"], pace: 60 });
  await page.getByRole("textbox").fill("Are you awake?");
  await button(page, "Send").click();
  await expect(said(page, "As the lamp is")).toBeVisible();

  await button(page, "Back to contacts").click();
  await button(page, "Meet a new being").first().click();
  await page.getByRole("tab", { name: "Import" }).click();
  const text = "# Mira Holt\n\nMira draws maps of places that no longer exist.";
  await choose(page, "Choose a document", { name: "mira.md", mimeType: "text/markdown", text });
  await page.getByRole("textbox", { name: /^Name/ }).fill("Mira H.");
  await button(page, "Create a new being").click();
  await page.waitForURL(/phone\/chat/);
  await expect(page.getByText("Mira H.").filter({ visible: true }).first()).toBeVisible();
});

test("an export becomes a being with its chats", async ({ page, server }) => {
  await open(page, server);
  await goToChats(page);
  await button(page, "Open your chats").click();
  await button(page, "Import").click();
  await button(page, "Chat history").click();
  const chat = (name: string, question: string) => ({
    name,
    chat_messages: [
      { sender: "human", text: question, created_at: "2023-11-14T22:13:20Z" },
      { sender: "assistant", text: "Something with lentils.", created_at: "2023-11-14T22:14:20Z" },
    ],
  });
  const text = JSON.stringify([chat("Dinner", "What shall I cook?"), chat("Lisbon", "Which tram?")]);
  await choose(page, "Choose a file", { name: "conversations.json", mimeType: "application/json", text });
  await page.getByRole("radio", { name: "Create a new being" }).click();
  await page.getByRole("checkbox", { name: "Lisbon" }).click();
  await button(page, "Import").click();
  await expect(page.getByText("My Claude companion is here")).toBeVisible();
  await button(page, "Done").click();
  await expect(page.getByText("What shall I cook?")).toBeVisible();
});

test("somebody from the earlier website goes on where the app ended, and finds their chats", async ({
  page,
  server,
}) => {
  const values = { preferred_name: "Ada", legacy_account: true, app_onboarding_completed_at: 0 };
  const { email, password } = server.control.createAccount(values);
  await page.goto("/");
  await page.getByText("Email", { exact: true }).click();
  await page.getByRole("textbox", { name: "Email" }).fill(email);
  await page.getByRole("textbox", { name: "Password" }).fill(password);
  await button(page, "Sign in").click();
  await expect(page.getByText("we have shared 2,048 messages")).toBeVisible();
  await button(page, "Continue").click();
  await page.getByRole("textbox", { name: "What should we call you?" }).fill("Ada L.");
  await button(page, "Next: your preferences").click();
  await button(page, "Next: your chats").click();
  // The app stores the step a moment later.
  await page.waitForFunction(() => /step\W+import/.test(JSON.stringify(localStorage)));
  await page.reload();
  await button(page, "Continue").click();
  await page.getByRole("checkbox", { name: "搬家清单" }).click();
  await button(page, "Start").click();
  await expect(page.getByText("I'm all ears, Ada L.")).toBeVisible();
  await button(page, "Open your chats").click();
  await expect(page.getByText("那把伞")).toBeVisible();
  await expect(page.getByText("搬家清单")).toHaveCount(0);
});

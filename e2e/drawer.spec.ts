import type { Page } from "@playwright/test";
import type { TestServer } from "../server";
import { button, expect, goToChats, ordersTrouble, test } from "./fixtures";
import { signIn } from "./openChat";

const DAY = 86_400_000;

/** The home of a being with whom the user talked about bread today, and about the sea ten days ago. */
async function openHome(page: Page, server: TestServer) {
  const account = server.control.createAccount({ preferred_name: "Ada", time_zone: "Asia/Shanghai" });
  const being = server.control.addBeing(account.userId, { name: "Mira" });
  const chat = (title: string, daysAgo: number) =>
    server.control.addChat(account.userId, being.id, ["Hello", "Hi!"], {
      title,
      updated_at: Date.now() - daysAgo * DAY,
    });
  const chats = { bread: chat("Bread", 0), sea: chat("The sea", 10) };
  await signIn(page, server, account);
  await page.goto("/");
  await goToChats(page);
  await button(page, "Open your chats").waitFor();
  return { ...account, being, chats };
}

test("the first message on a being's home opens a chat, which the drawer lists under today", async ({
  page,
  server,
}) => {
  const { userId } = await openHome(page, server);
  server.control.script(userId, { text: "Gladly. Where shall we begin?" });
  const field = page.getByRole("textbox");
  await field.fill("So,");
  await button(page, "Let me tell you about my day").click();
  await expect(field).toHaveValue("So,\n\nLet me tell you about my day");
  await field.fill("Let me tell you about my day");
  await button(page, "Help me think something through").click();
  await expect(field).toHaveValue("Help me think something through");
  await button(page, "Send").click();

  await expect(page.getByText("Gladly. Where shall we begin?")).toBeVisible();
  await expect(field).toHaveValue("");
  await button(page, "Open your chats").click();
  const list = page.getByText(/^(Today|Earlier|Help me think something through|Bread|The sea)$/);
  const words = "Help me think something through";
  // The first one is the message itself, behind the drawer.
  await expect(list).toHaveText([words, "Today", words, "Bread", "Earlier", "The sea"]);
});

test("a first message that the server refuses is back in the composer, with its photo", async ({ page, server }) => {
  ordersTrouble();
  const { userId } = await openHome(page, server);
  server.control.script(userId, { text: "", refusal: "APP-BALANCE-001" });
  await button(page, "Add an attachment").click();
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), page.getByText("Add photos").click()]);
  await chooser.setFiles("assets/icon.png");
  await expect(page.getByText("1 of 3 photos")).toBeVisible();
  await page.getByRole("textbox").fill("Look at this");
  await button(page, "Send").click();
  await expect(page.getByText("You don't have enough Resonance for this.")).toBeVisible();
  // The toast about the failure doesn't cover the button to send again.
  await button(page, "Send").click({ trial: true });
  await expect(page.getByRole("textbox")).toHaveValue("Look at this");
  await expect(page.getByText("1 of 3 photos")).toBeVisible();
});

test("whoever has deleted every being is led to a new one", async ({ page, server }) => {
  const { userId } = await openHome(page, server);
  const { control } = server;
  control.write(userId, {}, { beings: control.records(userId, "beings").map(({ id }) => id) });
  await button(page, "Meet your first being").click();
  await expect(page.getByText("Meet someone new")).toBeVisible();
  control.addBeing(userId, { name: "Nova" });
  await button(page, "Back").click();
  await page.getByRole("textbox").fill("Hello, Nova!");
  await expect(button(page, "Send")).toBeEnabled();
});

test("a chat is renamed and copied from its menu", async ({ page, server }) => {
  ordersTrouble();
  await openHome(page, server);
  await button(page, "Open your chats").click();
  await button(page, "More for Bread").click();
  await page.getByRole("menuitem", { name: "Rename" }).click();
  server.control.fault({ at: "RenameChat", does: "refuse", code: "internal" });
  await page.getByRole("textbox", { name: "Name of the chat" }).fill("Sourdough");
  await button(page, "Save").click();
  // The typed name is still in the form for the next try.
  await expect(page.getByText("The chat couldn't be renamed. Please try again.")).toBeVisible();
  await button(page, "Save").click();
  await expect(button(page, "More for Sourdough")).toBeVisible();

  await button(page, "More for Sourdough").click();
  // Two taps before the next render make only one copy.
  await page.getByRole("menuitem", { name: "Make a copy" }).evaluate((entry: HTMLElement) => {
    entry.click();
    entry.click();
  });
  await expect(button(page, "More for Sourdough")).toHaveCount(2);
  await expect(page.getByRole("menuitem")).toHaveCount(0);
});

test("a chat is deleted after a question, with its messages, and never without a connection", async ({
  page,
  server,
}) => {
  ordersTrouble();
  const { userId, chats } = await openHome(page, server);
  await button(page, "Open your chats").click();
  await page.getByText("Bread", { exact: true }).click();
  await expect(page.getByText("Hi!")).toBeVisible();
  await button(page, "Open your chats").click();
  const askToDelete = async () => {
    await button(page, "More for Bread").click();
    await page.getByRole("menuitem", { name: "Delete chat" }).click();
    await expect(page.getByText("All messages in “Bread” will be deleted for good.")).toBeVisible();
  };
  await page.route("**/DeleteChat", (route) => route.abort());
  await askToDelete();
  await button(page, "Delete").click();
  await expect(page.getByText("Can't reach the server")).toBeVisible();
  await button(page, "Cancel").click();
  await expect(button(page, "More for Bread")).toBeVisible();

  // The answer gets lost, but the chat is deleted all the same, and its open page closes.
  await page.unroute("**/DeleteChat");
  server.control.fault({ at: "DeleteChat", does: "lose_answer" });
  await askToDelete();
  await button(page, "Delete").click();
  await expect(button(page, "More for Bread")).toHaveCount(0);
  await expect(page.getByText("Hi!")).toHaveCount(0);
  const left = server.control.records(userId, "messages").map(({ chat_id }) => chat_id);
  expect(new Set(left)).toEqual(new Set([chats.sea.id]));
});

test("the drawer leads to what the being remembers, and back", async ({ page, server }) => {
  await openHome(page, server);
  await button(page, "Open your chats").click();
  await button(page, "Mira's memories").click();
  await expect(page).toHaveURL(/\/memories/);
  await page.goBack();
  await expect(button(page, "Open your chats")).toBeInViewport();
});

test("what a being writes in another chat leaves a mark until it is read", async ({ page, server }) => {
  const { userId, being, chats } = await openHome(page, server);
  const id = server.control.newId();
  const spoken = {
    id,
    being_id: being.id,
    chat_id: chats.sea.id,
    role: "assistant",
    text: "The tide is out.",
  } as const;
  server.control.write(userId, { messages: [{ ...spoken, created_at: Date.now() }] });
  await button(page, "Open your chats").click();
  await expect(page.getByLabel("Unread reply")).toHaveCount(1);
  await button(page, "The sea").click();
  await expect(page.getByText("The tide is out.")).toBeVisible();
  await button(page, "Open your chats").click();
  await expect(page.getByLabel("Unread reply")).toHaveCount(0);
});

test("the drawer stays open for the chats of another being, chosen from within a chat", async ({ page, server }) => {
  const { userId } = await openHome(page, server);
  await button(page, "Open your chats").click();
  await button(page, "Bread").click();
  await button(page, "Back to my previous message").waitFor();
  // Added only now, because the newest being takes over the home and its drawer.
  const other = server.control.addBeing(userId, { name: "Noa" });
  server.control.addChat(userId, other.id, ["Hello", "Hi!"], { title: "Trains" });
  await button(page, "Open your chats").click();
  await button(page, "Choose who to talk to").click();
  await page.getByRole("menuitem", { name: "Noa" }).click();
  await button(page, "Trains").click();
  await expect(page.getByText("Hi!")).toBeVisible();
  await expect(button(page, "Trains")).not.toBeInViewport();
});

import type { Page } from "@playwright/test";
import type { Control, TestServer } from "../server";
import { button, goToChats } from "./fixtures";

const TITLE = "A quiet evening";

/** Stores a session as an earlier visit would have left it, so that the app opens signed in. */
export async function signIn(page: Page, server: TestServer, { email, password }: { email: string; password: string }) {
  const answer = await fetch(`${server.url}/companion.v1.CompanionService/Login`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({ identifier: email, password, requestId: email }),
  });
  const { refreshToken } = (await answer.json()) as { refreshToken: string };
  await page.addInitScript((token) => {
    const key = "ostrel.secure.ostrel_app_refresh_token";
    if (!localStorage.getItem(key)) localStorage.setItem(key, token);
  }, refreshToken);
}

/** A signed-in user who has opened their one chat with Mira. */
export async function openChat(page: Page, server: TestServer, messages: Parameters<Control["addChat"]>[2]) {
  const account = server.control.createAccount({ preferred_name: "Ada", time_zone: "Asia/Shanghai" });
  const being = server.control.addBeing(account.userId, { name: "Mira" });
  const chat = server.control.addChat(account.userId, being.id, messages, { title: TITLE });
  await signIn(page, server, account);
  await page.goto("/");
  await goToChats(page);
  await page.getByRole("button", { name: "Open your chats" }).click();
  await page.getByText(TITLE).click();
  // Only an open chat has this button.
  await page.getByRole("button", { name: "Back to my previous message" }).waitFor();
  return { userId: account.userId, beingId: being.id, chatId: chat.id, messageIds: chat.messageIds };
}

/** Opens the list of skins from the long chats. */
export async function openSkins(page: Page): Promise<void> {
  await button(page, "Open your chats").click();
  // The button's name is longer when a skin needs attention.
  await page.getByRole("button", { name: /^Skins/ }).click();
}

/** Ends the app and opens it again, after leaving it time to store which chat is open. */
export async function restartApp(page: Page) {
  await page.waitForTimeout(600);
  await page.reload();
}

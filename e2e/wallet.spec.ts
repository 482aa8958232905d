import { button, expect, goToChats, test } from "./fixtures";
import { signIn } from "./openChat";

test("a check-in shows in the wallet, and an invitation pays both once", async ({ page, server }) => {
  const account = server.control.createAccount({ preferred_name: "Ada", time_zone: "Asia/Shanghai" });
  const friend = server.control.createAccount({ preferred_name: "Grace" });
  await signIn(page, server, account);
  await page.goto("/");
  await page.getByRole("tab", { name: "Me" }).click();
  await button(page, "Wallet").click();
  await expect(page.getByText("1000", { exact: true })).toBeVisible();

  await button(page, "Daily check-in").last().click();
  await button(page, "Check in and get Resonance").click();
  await expect(button(page, "Checked in today +20")).toBeDisabled();
  await button(page, "Back").last().click();
  await expect(page.getByText("1020", { exact: true })).toBeVisible();
  // Nobody touches the page: it hears of it.
  server.control.invite(account.userId, friend.userId);
  await expect(page.getByText("1120", { exact: true })).toBeVisible();

  await button(page, "Back").last().click();
  await goToChats(page);
  await button(page, "Open your chats").click();
  await button(page, "Ada").click();
  await page.getByRole("menuitem", { name: "Invite friends" }).click();
  await expect(page.getByText("Grace")).toBeVisible();
  await expect(page.getByText("Brought you 100 Resonance")).toBeVisible();
});

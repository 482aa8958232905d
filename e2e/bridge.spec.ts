import { button, expect, ordersTrouble, test } from "./fixtures";
import { signIn } from "./openChat";

test("a being is paired with a terminal, also when the answer gets lost, and what they tell each other can be read", async ({
  page,
  server,
}) => {
  ordersTrouble();
  const { control } = server;
  control.openBridge();
  const account = control.createAccount();
  control.addBeing(account.userId, { name: "Mira" });
  await signIn(page, server, account);
  await page.goto("/");
  await button(page, "Mira").last().click();
  await button(page, "Add an attachment").click();
  await button(page, "Terminal").click();

  const code = page.getByRole("textbox", { name: "Pairing code" });
  await code.fill("000000");
  await button(page, "Connect").click();
  await expect(page.getByRole("alert")).toBeVisible();
  control.fault({ at: "ConnectOstrelBridge", does: "lose_answer" });
  await code.fill(` ${control.offerTerminal()} `);
  await button(page, "Connect").click();
  await expect(page.getByText("Codex · studio")).toBeVisible();
  await expect(page.getByText(/Run the tests, please/)).toBeVisible();

  await button(page, "Notes").click();
  await page.getByRole("button", { name: /^Note to the tool server/ }).click();
  await page.getByRole("textbox").fill("Say it in one line.");
  await button(page, "Done").click();
  await button(page, "Save").click();
  await expect(page.getByText("Codex · studio")).toBeVisible();

  await button(page, "Disconnect").click();
  await expect(code).toHaveValue("");
  await button(page, "History").click();
  await expect(page.getByText(/Ended$/)).toBeVisible();
  await page.getByText("Codex · studio").click();
  await expect(page.getByText(/Run the tests, please/)).toBeVisible();
});

import { expect, test } from "./fixtures";

test("signs in, lists the chats and streams a reply", async ({ page, server }) => {
  const { control } = server;
  const { userId } = control.createAccount({ email: "demo@ostrel.local", password: "ostrel-demo" });
  control.addChat(userId, control.addBeing(userId).id, [], { title: "A quiet evening" });
  control.script(userId, { text: "Good evening, and welcome." });

  await page.goto("/");
  await page.getByRole("button", { name: "A quiet evening" }).click();

  await expect(page.getByText("Good evening, and welcome.")).toBeVisible();
});

import { button, expect, test } from "./fixtures";
import { signIn } from "./openChat";

test("one banner tells of the newest message, goes by itself or when its chat opens, and never comes for muted chats", async ({
  page,
  server,
}) => {
  const { control } = server;
  const account = control.createAccount({ preferred_name: "Ada" });
  const { userId } = account;
  const [mira, noa] = ["Mira", "Noa"].map((name) => control.addBeing(userId, { name }));
  await signIn(page, server, account);
  await page.goto("/");
  await page.getByRole("tab", { name: "Me" }).click();
  const banner = (from: string, text: string) => button(page, `New message from ${from}: ${text}`).last();
  const banners = button(page, "Dismiss");
  const write = (beingId: string, text: string) => control.writeOnPhone(userId, beingId, { bubbles: [text], pace: 60 });

  await write(mira!.id, "Are you there?");
  await expect(banner("Mira", "Are you there?")).toBeVisible();
  await write(noa!.id, "I saw a heron");
  await expect(banner("Noa", "I saw a heron")).toBeVisible();
  await expect(banners).toHaveCount(1);
  await expect(banners).toHaveCount(0);

  await write(noa!.id, "It flew off");
  await banner("Noa", "It flew off").click();
  await expect(page.getByRole("textbox")).toBeVisible();
  await expect(banners).toHaveCount(0);

  await button(page, "Chat options").click();
  await page.getByRole("switch", { name: "Mute" }).click();
  // The sheet stays while the choice is being stored.
  await expect(async () => {
    await button(page, "Close").first().click();
    await expect(page.getByRole("menu")).toBeHidden({ timeout: 2_000 });
  }).toPass();
  await button(page, "Back to contacts").click();
  await page.getByRole("tab", { name: "Chats" }).click();
  await write(noa!.id, "Never mind");
  await expect(page.getByText("Never mind")).toBeVisible();
  await expect(banners).toHaveCount(0);
});

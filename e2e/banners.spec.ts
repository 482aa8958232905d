import type { Page } from "@playwright/test";
import type { TestServer } from "../server";
import { button, everShown, expect, said, test } from "./fixtures";
import { signIn } from "./openChat";

const bannerOn = (page: Page) => (from: string, text: string) =>
  button(page, `New message from ${from}: ${text}`).last();

/** All messages that a page has announced by banners, in their order. */
const announced = (page: Page) => everShown(page, "message-banner").map((text) => text.split("New message")[1]);

/** A banner stands for six seconds. */
const SOONER_THAN_BY_ITSELF = { timeout: 3_000 };

/** Messages that come with a pull show no banner. A starting app pulls twice: at once, and once it is connected. */
const untilStarted = ({ control }: TestServer, userId: string) =>
  expect.poll(() => control.received("PullSync", userId).length).toBeGreaterThan(1);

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
  const banner = bannerOn(page);
  const banners = button(page, "Dismiss");
  const write = (beingId: string, text: string) => control.writeOnPhone(userId, beingId, { bubbles: [text], pace: 60 });

  await untilStarted(server, userId);
  await write(mira!.id, "Are you there?");
  await expect(banner("Mira", "Are you there?")).toBeVisible();
  await write(noa!.id, "I saw a heron");
  await expect(banner("Noa", "I saw a heron")).toBeVisible();
  await expect(banners).toHaveCount(1);
  await expect(banners).toHaveCount(0);

  await write(noa!.id, "It flew off");
  await banner("Noa", "It flew off").click();
  await expect(page.getByRole("textbox")).toBeVisible();
  await expect(banners).toHaveCount(0, SOONER_THAN_BY_ITSELF);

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
  await write(mira!.id, "Good night");
  await expect(banner("Mira", "Good night")).toBeVisible();
  expect(announced(page)).toEqual(["Are you there?", "I saw a heron", "It flew off", "Good night"]);
});

test("what people write is announced wherever the reader is, except in the conversation itself", async ({
  page: ada,
  otherPage: ben,
  server,
}) => {
  const { control } = server;
  control.publishSettings({ contact: { showSocialEntry: true } });
  const [adaAccount, benAccount, cleo] = ["Ada", "Ben", "Cleo"].map((preferred_name) =>
    control.createAccount({ preferred_name }),
  );
  control.befriend(adaAccount!.userId, benAccount!.userId);
  const chatWithCleo = control.befriend(adaAccount!.userId, cleo!.userId);
  await signIn(ada, server, adaAccount!);
  await signIn(ben, server, benAccount!);
  await Promise.all([ada.goto("/"), ben.goto("/")]);
  const banner = bannerOn(ada);
  const banners = button(ada, "Dismiss");
  const write = async (text: string) => {
    await ben.getByRole("textbox").fill(text);
    await button(ben, "Send").click();
    await expect(said(ben, text)).toBeVisible();
  };

  await ada.getByRole("tab", { name: "Me" }).click();
  await button(ben, "Ada").last().click();
  await write("Are you home?");
  await expect(banner("Ben", "Are you home?")).toBeVisible();
  control.writeSocially(cleo!.userId, chatWithCleo, "Look at the moon");
  await expect(banner("Cleo", "Look at the moon")).toBeVisible();
  await expect(banners).toHaveCount(1);
  const chats = ada.getByRole("tab", { name: "Chats" });
  await expect(chats).toHaveAttribute("aria-valuetext", "2");
  await ada.getByRole("tab", { name: "Plaza" }).click();

  await write("I'm at the door");
  await banner("Ben", "I'm at the door").click();
  await expect(said(ada, "Are you home?")).toBeVisible();
  await write("With cake");
  await expect(said(ada, "With cake")).toBeVisible();

  // Read messages no longer count as new, and unread ones still do.
  await button(ada, "Back to contacts").click();
  await chats.click();
  const row = (name: string) => button(ada, name).last();
  await expect(row("Cleo")).toHaveAttribute("aria-valuetext", /^Look at the moon, .*, 1$/);
  await expect(row("Ben")).toHaveAttribute("aria-valuetext", /^With cake, [^,]+$/);
  await expect(chats).toHaveAttribute("aria-valuetext", "1");
  await write("And tea");
  await expect(row("Ben")).toHaveAttribute("aria-valuetext", /^And tea, .*, 1$/);
  await expect(banner("Ben", "And tea")).toBeVisible();
  expect(announced(ada)).toEqual(["Are you home?", "Look at the moon", "I'm at the door", "And tea"]);
});

test("a message that comes behind a sheet waits until it can be seen and tapped", async ({ page, server }) => {
  const { control } = server;
  const account = control.createAccount({ preferred_name: "Ada" });
  const mira = control.addBeing(account.userId, { name: "Mira" });
  await signIn(page, server, account);
  await page.goto("/");
  await untilStarted(server, account.userId);
  control.setGrowth(account.userId, { enrolled: true, versionId: "first", level: 2, seenUpgradeLevel: 1 });
  const news = page.getByRole("heading", { name: /Lv\.2/ });
  await expect(news).toBeVisible();
  await control.writeOnPhone(account.userId, mira.id, { bubbles: ["Are you there?"], pace: 60 });
  await expect(page.getByText("Are you there?")).toBeVisible();
  const banner = bannerOn(page)("Mira", "Are you there?");
  await expect(banner).toBeHidden();
  await expect(news).toBeVisible();
  await button(page, "Close").click();
  await banner.click();
  await expect(said(page, "Are you there?")).toBeVisible();
});

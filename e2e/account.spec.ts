import type { Page } from "@playwright/test";
import { textPair } from "../src/core/i18n/dictionary";
import { PASSWORD, signInByHand, signUpByHand } from "./byHand";
import { button, expect, goToChats, ordersTrouble, test } from "./fixtures";
import { restartApp } from "./openChat";

const home = (page: Page) => button(page, "Open your chats");
/** The tab with which the app opens. */
const phone = (page: Page) => page.getByRole("tab", { name: "Chats" });

async function openSettings(page: Page, name: string) {
  await goToChats(page);
  await home(page).click();
  await button(page, name).click();
  await page.getByRole("menuitem", { name: "Settings" }).click();
}

test("a new user signs up by phone, meets the app, signs out and comes back", async ({ page, server }) => {
  await signUpByHand(page, server, { phone: "13812345678", name: "Lin Xia" });
  await openSettings(page, "Lin Xia");
  await button(page, "Lin Xia").last().click();
  await expect(button(page, "Time zone: Beijing Time UTC+8")).toBeVisible();
  await button(page, "Back").click();
  await button(page, "Sign out").click();
  await page.getByRole("textbox", { name: "Phone number" }).fill("13812345678");
  await page.getByRole("textbox", { name: "Password" }).fill(PASSWORD);
  await button(page, "Sign in").click();
  await button(page, "I'm an adult").click();
  await expect(phone(page)).toBeVisible();
  await page.reload();
  await expect(phone(page)).toBeVisible();
});

test("10,000 messages stay on the device: it opens without a server, and finds it again by itself", async ({
  page,
  server,
}) => {
  const account = server.control.createAccount();
  const being = server.control.addBeing(account.userId, { name: "Mira" });
  const messages = Array.from({ length: 10_000 }, (_, place) => `Message ${place + 1}`);
  server.control.addChat(account.userId, being.id, messages, { title: "A long story" });
  await page.clock.install();
  await signInByHand(page, account);
  await button(page, "I'm an adult").click();
  await goToChats(page);
  await home(page).click();
  await page.getByText("A long story").click();
  await expect(page.getByText("Message 10000", { exact: true })).toBeVisible();

  await server.goAway();
  await restartApp(page);
  await home(page).click();
  await page.getByText("A long story").click();
  await expect(page.getByText("Message 10000", { exact: true })).toBeVisible();
  await server.comeBack();
  server.control.addChat(account.userId, being.id, ["Hello again"], { title: "Back online" });
  await page.clock.fastForward("00:40");
  await home(page).click();
  await expect(page.getByText("Back online")).toBeVisible();
});

test("a new device shows how far it has come while it takes in a long history", async ({ page, server }) => {
  const account = server.control.createAccount();
  const being = server.control.addBeing(account.userId, { name: "Mira" });
  for (let place = 1; place <= 20; place++) {
    server.control.addChat(account.userId, being.id, ["Hello"], { title: `Story ${place}` });
  }
  server.control.limitPulls(account.userId, 2);
  server.control.fault({ at: "PullSync", does: "delay", ms: 200, times: 20 });
  await signInByHand(page, account);
  await expect(page.getByRole("progressbar", { name: "Syncing your data" })).toBeVisible();
  await button(page, "I'm an adult").click();
  await goToChats(page);
  await home(page).click();
  await expect(page.getByText("Story 20")).toBeVisible();
  server.control.clearFaults();
});

test("a session that another sign-in replaced ends, and the sign-in screen says why", async ({ page, server }) => {
  const account = server.control.createAccount();
  await signInByHand(page, account);
  await button(page, "I'm an adult").click();
  await expect(phone(page)).toBeVisible();
  server.control.closeSockets(account.userId, 1008, "session_replaced");
  await expect(page.getByText("Your account was signed in on another device. Please sign in again.")).toBeVisible();
});

for (const [locale, column] of [
  ["zh-CN", 0],
  ["en-US", 1],
] as const) {
  const say = (key: string) => textPair(key)![column]!;

  test.describe(locale, () => {
    test.use({ locale });

    test("each refusal says why, a sign-in's with the code that support asks for", async ({ page, server }) => {
      ordersTrouble();
      const account = server.control.createAccount();
      const field = (key: string) => page.getByRole("textbox", { name: say(key), exact: true });
      const expectRefusal = (text: string) => expect(page.getByRole("alert").filter({ hasText: text })).toBeVisible();
      await page.goto("/");
      await page.getByText(say("auth.email"), { exact: true }).click();
      await field("auth.email").fill(account.email);
      await field("auth.password").fill("not-the-password");
      await button(page, say("auth.login")).click();
      await expectRefusal(say("auth.invalidCredentials"));
      await expectRefusal("APP-AUTH-101");
      await server.goAway();
      await button(page, say("auth.login")).click();
      await expectRefusal(say("auth.loginErrors.APP-AUTH-401"));
      await server.comeBack();

      await button(page, say("auth.register")).click();
      await page.getByText(say("auth.email"), { exact: true }).click();
      await field("auth.email").fill(account.email);
      await button(page, say("auth.sendVerificationCode")).click();
      await expectRefusal(say("auth.emailTaken"));
      await field("auth.email").fill(`new-${account.email}`);
      await field("auth.verificationCode").fill("000000");
      await field("auth.setPassword").fill(PASSWORD);
      await button(page, say("auth.register")).click();
      await expectRefusal(say("auth.verificationInvalid"));

      server.control.requireAppVersion("99.0.0");
      await page.reload();
      await expect(page.getByText(say("compatibility.updateTitle"))).toBeVisible();
      server.control.requireAppVersion("");
    });
  });
}

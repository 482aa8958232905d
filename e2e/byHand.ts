import type { Page } from "@playwright/test";
import type { TestServer } from "../server";
import { button, expect } from "./fixtures";

export const PASSWORD = "a-good-password";

/** Signs in as on a new device. */
export async function signInByHand(page: Page, { email, password }: { email: string; password: string }) {
  await page.goto("/");
  await page.getByText("Email", { exact: true }).click();
  await page.getByRole("textbox", { name: "Email" }).fill(email);
  await page.getByRole("textbox", { name: "Password" }).fill(password);
  await button(page, "Sign in").click();
}

type NewUser = { phone: string; name: string; inviteCode?: string };

/** Signs up from the first screen on, until the app is open. */
export async function signUpByHand(page: Page, { control }: TestServer, { phone, name, inviteCode }: NewUser) {
  await page.goto("/");
  await button(page, "Sign up").click();
  await page.getByRole("textbox", { name: "Phone number" }).fill(phone);
  await button(page, "Send code").click();
  await expect.poll(() => control.code(`+86${phone}`)).toBeTruthy();
  await page.getByRole("textbox", { name: "Verification code" }).fill(control.code(`+86${phone}`)!);
  await page.getByRole("textbox", { name: "Choose a password" }).fill(PASSWORD);
  if (inviteCode) {
    await page.getByRole("button", { name: "Invite code" }).click();
    await page.getByRole("textbox", { name: "Invite code" }).fill(inviteCode);
  }
  await button(page, "Sign up").click();

  await button(page, "Begin").click();
  await button(page, "Continue").click();
  await page.getByRole("textbox", { name: "Name" }).fill(name);
  await page.getByRole("button", { name: /^Time zone/ }).click();
  await page.getByRole("radio", { name: /^Beijing Time/ }).click();
  await button(page, "Confirm time zone").click();
  await button(page, "All set, let's go").click();
  await button(page, "I'm an adult").click();
}

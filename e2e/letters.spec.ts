import { button, expect, test } from "./fixtures";
import { signIn } from "./openChat";

test("a letter pops up once and is read; feedback with the log is answered", async ({ page, server }) => {
  const { control } = server;
  const account = control.createAccount({ preferred_name: "Ada" });
  control.writeLetter(account.userId, { title: "Good news", body: "**Two** new voices." });
  control.writeLetter(account.userId, { title: "Thank you", body: "For being here." });
  await signIn(page, server, account);
  await page.goto("/");

  await button(page, "Good news").click();
  await expect(page.getByText("Two new voices.")).toBeVisible();
  await button(page, "Close the letter").click();
  // The other one is still unread.
  await expect(button(page, "Thank you")).toBeVisible();
  await expect(button(page, "Good news")).toBeHidden();
  await button(page, "Close").click();

  await page.getByRole("tab", { name: "Me" }).click();
  await page.getByRole("button", { name: /^Inbox/ }).click();
  await expect(page.getByText("1 unread · 0 sent")).toBeVisible();
  await button(page, "Mark all as read").click();
  await expect(page.getByText("0 unread · 0 sent")).toBeVisible();

  await button(page, "Write a letter").click();
  await page.getByLabel("Subject").fill("An idea");
  await page.getByLabel("Letter", { exact: true }).fill(" More stickers, please 🙂 ");
  await page.getByRole("checkbox").click();
  await button(page, "Send").click();
  await expect(page.getByText("1 sent")).toBeVisible();
  const [sent] = control.received("SendUserFeedback", account.userId);
  expect(sent).toMatchObject({ content: { body: "More stickers, please 🙂", logAttachment: { platform: "android" } } });
  await page.getByRole("button", { name: "Re: An idea · Unread" }).click();
  await expect(page.getByRole("dialog").getByText("Thank you for writing.")).toBeVisible();
});

test("a survey is answered, kept on the way, and pays", async ({ page, server }) => {
  const account = server.control.createAccount();
  await signIn(page, server, account);
  await page.goto("/");
  server.control.startSurvey();
  await button(page, "开始填写").click();
  await button(page, "下一页").click();
  await expect(page.getByText("这一题还没有回答")).toBeVisible();
  await page.getByRole("radio", { name: "更久" }).click();
  await page.getByRole("checkbox", { name: "听建议" }).click();
  await button(page, "下一页").click();
  await page.getByRole("checkbox", { name: "都挺好" }).click();
  await button(page, "提交，得 200 共鸣").click();
  await expect(page.getByText("200 共鸣已经到账")).toBeVisible();
  await button(page, "完成").click();
  await expect(button(page, "完成")).toBeHidden();
  server.control.startSurvey(false);
});

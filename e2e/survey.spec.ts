import { button, expect, ordersTrouble, test } from "./fixtures";
import { signIn } from "./openChat";

test("a survey is answered, kept on the way, and pays", async ({ page, server }) => {
  ordersTrouble();
  const account = server.control.createAccount();
  await signIn(page, server, account);
  await page.goto("/");
  server.control.startSurvey();
  await button(page, "开始填写").click();
  await button(page, "下一页").click();
  await expect(page.getByText("还没有回答：你用 Ostrel 多久了？")).toBeVisible();
  await page.getByRole("radio", { name: "更久" }).click();
  await page.getByRole("checkbox", { name: "听建议" }).click();
  await button(page, "下一页").click();
  await expect(page.getByText("第 2 / 2 页")).toBeVisible();

  // The answers to these saves get lost. The next save must not take the saved answers for somebody else's change.
  const complaint = page.getByText("问卷没有连上");
  const calls = /ProductSurvey$/;
  await page.route(calls, (route) => route.fetch().then(() => route.abort()));
  await page.getByRole("checkbox", { name: "记得更多" }).click();
  await expect(complaint).toBeVisible();
  await page.unroute(calls);
  await page.getByRole("checkbox", { name: "记得更多" }).click();
  await expect(page.getByText("已保存")).toBeVisible();

  // A user who stops here can go on at the same place later.
  await page.reload();
  await button(page, "继续填写").click();
  server.control.fault({ at: "SaveProductSurvey", does: "refuse", code: "aborted" });
  await page.getByRole("checkbox", { name: "记得更多" }).click();
  // As if the user had answered on another device meanwhile: the server's answers are loaded, and none is overwritten.
  await button(page, "载入最新答案").click();
  await expect(page.getByRole("checkbox", { name: "记得更多" })).not.toBeChecked();

  server.control.fault({ at: "SaveProductSurvey", does: "refuse", times: 9 });
  await page.getByRole("checkbox", { name: "都挺好" }).click();
  // This failure came from an automatic save. The failure after a press must be shown all the same.
  await expect(complaint).toBeVisible();
  await expect(complaint).toBeHidden();
  await button(page, "提交，得 200 共鸣").click();
  await expect(complaint).toBeVisible();
  server.control.clearFaults();
  server.control.fault({ at: "SaveProductSurvey", does: "lose_answer" });
  await button(page, "提交，得 200 共鸣").click();
  await expect(page.getByText("200 共鸣已经到账")).toBeVisible();
  await button(page, "完成").click();
  await expect(button(page, "完成")).toBeHidden();

  await page.getByRole("tab", { name: "Me" }).click();
  await button(page, "Wallet").click();
  await expect(page.getByText("1200", { exact: true })).toBeVisible();
  await expect(page.getByText("+200", { exact: true })).toHaveCount(1);
  server.control.startSurvey(false);
});

test("an open survey stays as it is, though the session runs out without a connection", async ({ page, server }) => {
  ordersTrouble();
  const account = server.control.createAccount();
  await signIn(page, server, account);
  await page.clock.install();
  await page.goto("/");
  server.control.startSurvey();
  await button(page, "开始填写").click();
  await server.goAway();
  await page.clock.fastForward("48:00:00");
  const answer = page.getByRole("radio", { name: "更久" });
  await answer.click();
  await expect(page.getByText("问卷没有连上")).toBeVisible();
  await expect(answer).toBeChecked();
  await server.comeBack();
  await page.getByRole("checkbox", { name: "听建议" }).click();
  await button(page, "下一页").click();
  await expect(page.getByText("第 2 / 2 页")).toBeVisible();
  server.control.startSurvey(false);
});

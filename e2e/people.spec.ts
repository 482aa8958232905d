/*
 * Plays out the social side of the app against a real test server. The first test follows two
 * people in two pages from a post to friendship, chat, an outage and the end of the friendship,
 * and each step builds on the one before. The second keeps one person and holds back single
 * requests, so that the user can leave and repeat an action while the first try is still on its
 * way. Both look for things that got lost or were done twice.
 */
import { button, expect, holdUp, ordersTrouble, picture, said, test } from "./fixtures";
import { restartApp, signIn } from "./openChat";

const POST = "Two herons this morning";

test("two people meet in the plaza, write to each other through a lost network, and part", async ({
  page: ada,
  otherPage: ben,
  context,
  server,
}) => {
  ordersTrouble();
  const { control } = server;
  control.publishSettings({ contact: { showSocialEntry: true } });
  const account = (preferred_name: string) => control.createAccount({ preferred_name, time_zone: "Asia/Shanghai" });
  const [adaAccount, benAccount] = [account("Ada"), account("Ben")];
  await signIn(ada, server, adaAccount);
  await signIn(ben, server, benAccount);
  await Promise.all([ada.goto("/"), ben.goto("/")]);

  // A post with two pictures
  await ben.getByRole("tab", { name: "Plaza" }).click();
  await button(ben, "New post").first().click();
  await ben.getByRole("textbox").fill(POST);
  await button(ben, "Confirm").click();
  for (const [place, name] of ["first.png", "second.png"].entries()) {
    // The picker may open as soon as the button is clicked, so the wait for it has to start along
    // with the click.
    const [chooser] = await Promise.all([ben.waitForEvent("filechooser"), button(ben, "Add a photo").click()]);
    await chooser.setFiles([picture(name, place * 200)]);
    // Waits until the picture is in the form before the next one is picked.
    await expect(button(ben, "Remove photo")).toHaveCount(place + 1);
  }
  await button(ben, "Post").click();
  await expect(ben.getByText(POST)).toBeVisible();

  await ada.getByRole("tab", { name: "Plaza" }).click();
  await expect(ada.getByText(POST)).toBeVisible();
  await expect(ada.getByRole("button", { name: /^View image/ })).toHaveCount(2);
  await ada.getByText("Ben", { exact: true }).click();
  await button(ada, "Add friend").click();
  await expect(ada.getByText("Request sent")).toBeVisible();

  await ben.getByRole("tab", { name: "Chats" }).click();
  // The 1 in the button's name is Ada's request, so the click also checks that it has reached Ben.
  await button(ben, "Friends, 1").click();
  await button(ben, "Ada").last().click();
  await button(ben, "Accept").click();

  // Ada's page updates by itself.
  await button(ada, "Chat").click();
  await ada.getByRole("textbox").fill("Where was that?");
  await button(ada, "Send").click();
  await expect(said(ada, "Where was that?")).toHaveCount(1);
  await button(ben, "Chat").click();
  await expect(said(ben, "Where was that?")).toBeVisible();
  await ben.getByRole("textbox").fill("By the old mill");
  await button(ben, "Send").click();
  await expect(said(ada, "By the old mill")).toBeVisible();

  // Offline
  await context.setOffline(true);
  // Ends Ada's live connection from the server's side too, so that Ben's next message can't reach
  // her while she is offline.
  control.closeSockets(adaAccount.userId);
  await ada.getByRole("textbox").fill("I'll be there at seven");
  await button(ada, "Send").click();
  await expect(button(ada, "Try again")).toBeVisible();
  // Sent while Ada is away: her page has to fetch it by itself once the network is back, before
  // she presses anything.
  await ben.getByRole("textbox").fill("Bring boots");
  await button(ben, "Send").click();
  await context.setOffline(false);
  await expect(said(ada, "Bring boots")).toBeVisible();
  await button(ada, "Try again").click();
  // Exactly one on both sides: the failed try and the repeated one must not become two messages.
  await expect(said(ben, "I'll be there at seven")).toHaveCount(1);
  await expect(said(ada, "I'll be there at seven")).toHaveCount(1);
  await expect(ada.getByRole("textbox")).toHaveValue("");

  // "Chat" on a profile returns to the conversation that it was opened from, so "Back" doesn't lead to the profile
  // again.
  await button(ben, "Ada").last().click();
  await button(ben, "Chat").click();
  await button(ben, "Back to contacts").click();
  await button(ben, "Back").click();
  await button(ben, "Ada").last().click();
  await button(ben, "Remove friend").click();
  await ben.getByRole("dialog").getByRole("button", { name: "Remove friend" }).click();
  await expect(button(ben, "Add friend")).toBeVisible();
  // Ada did nothing here; her open chat has to notice that the friendship is over, and still keep
  // the old messages.
  await expect(ada.getByText("You can only write to friends")).toBeVisible();
  await expect(said(ada, "Bring boots")).toBeVisible();

  // Comments can be deleted, and so can the post.
  await button(ada, "Back to contacts").click();
  await button(ada, "Back").click();
  await ada.getByText(POST).click();
  // Two comments, so that deleting one can show that the other stays.
  for (const text of ["I saw them too!", "No, only one"]) {
    await button(ada, "Write a comment").click();
    await ada.getByRole("textbox").fill(text);
    await button(ada, "Confirm").click();
    await button(ada, "Post").click();
    await expect(button(ada, "Post")).toHaveCount(0);
    await expect(ada.getByText(text)).toBeVisible();
  }
  // The form closes before the list shows the new comment.
  await expect(button(ada, "Delete")).toHaveCount(2);
  // The last button belongs to the newer comment, as the check after it confirms.
  await button(ada, "Delete").last().click();
  await ada.getByRole("dialog").getByRole("button", { name: "Delete" }).click();
  await expect(ada.getByText("No, only one")).toBeHidden();

  await ben.goto("/");
  await ben.getByRole("tab", { name: "Plaza" }).click();
  // The count in the name shows that the deleted comment is gone for Ben as well.
  await button(ben, "Comments · 1").click();
  await expect(ben.getByText("I saw them too!")).toBeVisible();
  await button(ben, "Delete").click();
  await ben.getByRole("dialog").getByRole("button", { name: "Delete" }).click();
  await expect(ben.getByRole("tab", { name: "Plaza" })).toBeVisible();
  await expect(ben.getByText(POST)).toBeHidden();
});

test("who goes on elsewhere while something is on its way, and does it again, has done it once", async ({
  page,
  server,
}) => {
  const { control } = server;
  control.publishSettings({ contact: { showSocialEntry: true } });
  const [ada, ben] = ["Ada", "Ben"].map((preferred_name) => control.createAccount({ preferred_name }));
  control.publishPost(ben!.userId, "Who has seen my umbrella?");
  // The line breaks make each post tall, so the feed is longer than the window and there is
  // something to scroll.
  for (let place = 0; place < 8; place++) control.publishPost(ben!.userId, `Umbrella number ${place}\n\n\n\n\n\n.`);
  await signIn(page, server, ada!);
  await page.goto("/");
  await page.getByRole("tab", { name: "Plaza" }).click();

  // A friend request
  await page.getByText("Ben", { exact: true }).first().click();
  // Set up before the click, or the request could slip through. The function that comes back lets
  // it go.
  const ask = await holdUp(page, "MutateSocialFriend");
  await button(page, "Add friend").click();
  await button(page, "Back").click();
  await page.getByText("Ben", { exact: true }).first().click();
  // The second press comes while the first request is still held. It has to succeed by itself, and
  // the first, let go afterwards, must do no harm.
  await button(page, "Add friend").click();
  await expect(page.getByText("Request sent")).toBeVisible();
  ask();
  await button(page, "Back").click();

  // A comment; the post is there before the server has answered.
  const post = await holdUp(page, "GetSocialPost");
  await page.getByText(/^Umbrella number 7/).click();
  await button(page, "Write a comment").click();
  post();
  await page.getByRole("textbox").fill("Under the stairs");
  await button(page, "Confirm").click();
  // Holds back the comment while the user leaves the form, so the post has to be usable before the
  // answer is there.
  const comment = await holdUp(page, "PublishSocialComment");
  await button(page, "Post").click();
  await button(page, "Back").last().click();
  await expect(button(page, "Write a comment")).toBeVisible();
  comment();
  // The comment shows up once, although its form was left before the server had answered.
  await expect(page.getByText("Under the stairs")).toHaveCount(1);
  await button(page, "Back").last().click();

  // After a post, the feed shows the top with the new post, even if the user was far down before.
  const feed = page.getByText(/^Umbrella number 0/);
  // Goes far down the feed first; otherwise the new post would be in view without any scrolling
  // back.
  await feed.scrollIntoViewIfNeeded();
  await button(page, "New post").first().click();
  await page.getByRole("textbox").fill("It was there all along");
  await button(page, "Confirm").click();
  await button(page, "Post").click();
  // Being visible would also hold for a post outside the window, so this asks for the viewport.
  await expect(page.getByText("It was there all along")).toBeInViewport();

  // The app may end at any time, for example while the phone's camera is open.
  await button(page, "New post").first().click();
  await page.getByRole("textbox").fill("One more thing");
  // Nothing was confirmed or sent, so the text can only come back if the app stored it while it
  // was being typed.
  await restartApp(page);
  await page.getByRole("tab", { name: "Plaza" }).click();
  await button(page, "New post").first().click();
  await expect(page.getByText("One more thing")).toBeVisible();
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button(page, "Add a photo").click()]);
  await chooser.setFiles([picture("umbrella.png", 0)]);
  await expect(button(page, "Remove photo")).toBeVisible();
  // The second restart checks the same for the picture, which has to outlast the reload along with
  // the text.
  await restartApp(page);
  await page.getByRole("tab", { name: "Plaza" }).click();
  await button(page, "New post").first().click();
  await expect(button(page, "Remove photo")).toBeVisible();
  await button(page, "Post").click();
  await expect(page.getByText("One more thing")).toBeInViewport();
  await expect(button(page, "View image umbrella.png")).toBeVisible();
  await button(page, "New post").first().click();
  // Once the post is out, its draft must be gone, or the next post would start with the old text.
  await expect(page.getByRole("textbox")).toHaveValue("");
});

import { button, expect, test } from "./fixtures";
import { openChat } from "./openChat";

const packaged = (name: string) => `img[src*="/growth/v1/${name}."]`;

test("what a being is given to wear shows at once, and leaves the words readable", async ({ page, server }) => {
  const { userId, beingId } = await openChat(page, server, ["Do you like the sea?", "I do."]);
  const worn = {
    beingId,
    backgroundAssetKey: "bg-moon",
    bubbleAssetKey: "bubble-note",
    avatarFrameAssetKey: "frame-halo",
  };
  server.control.setGrowth(userId, { userAvatarFrameAssetKey: "frame-rain", beingAppearances: [worn] });

  await expect(page.locator(packaged("bg-moon"))).toBeAttached();
  await expect(page.locator(packaged("frame-halo-rounded")).first()).toBeAttached();
  const stamp = page.locator(packaged("bubble-note")).last().locator("..");
  const [text, corner] = await Promise.all([page.getByText("I do.").boundingBox(), stamp.boundingBox()]);
  expect(text!.y + text!.height).toBeLessThanOrEqual(corner!.y);

  await button(page, "Open your chats").click();
  await expect(page.locator(packaged("frame-rain-circle"))).toBeAttached();
});

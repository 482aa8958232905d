import { t } from "@/core/i18n";
import { messageLine, socialContent } from "./messageKinds";

test.each([
  ["text", "Look!", "Look!"],
  ["sticker", "", t("phone.stickers.message")],
  ["poll", "Tea or coffee?", "Tea or coffee?"],
  ["poll", "", t("social.newMessage")],
  ["constructor", "", t("social.newMessage")],
])("a person's %s %j reads %j in one line", (kind, text, line) => {
  expect(messageLine(socialContent({ kind, text }, t), t)).toBe(line);
});

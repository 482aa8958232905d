import { ostrel } from "../server/features/talk/voices/ostrel";
import { expect, goTo, test } from "./fixtures";
import { signIn } from "./openChat";

const WAY = /“Me”(?:, then “[^”]+”)+|「我」(?:→「[^」]+」)+/g;
const NAME = /(?<=[“「])[^”」]+/g;

for (const [locale, column] of [
  ["en-GB", 1],
  ["zh-CN", 2],
] as const) {
  test.describe(locale, () => {
    test.use({ locale });

    test("the ways that the assistant describes lead where it says", async ({ page, server }) => {
      server.control.publishSettings({ contact: { skinStudioEntryVisible: true } });
      await signIn(page, server, server.control.createAccount({ preferred_name: "Ada" }));
      const ways = new Set(ostrel.guide!.flatMap((entry) => entry[column].match(WAY) ?? []));
      expect(ways.size).toBeGreaterThan(7);
      await page.goto("/");
      await page.getByRole("tab").first().waitFor();
      for (const way of ways) {
        // No reload: the app would open again at the end of the previous way.
        await goTo(page, "/phone");
        for (const name of way.match(NAME)!) {
          await page.getByText(name, { exact: true }).filter({ visible: true }).last().click();
        }
      }
    });
  });
}

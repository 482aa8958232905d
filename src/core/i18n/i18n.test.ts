import { device } from "@/platform/device.node";
import type * as I18n from ".";
import { changeLanguage, currentLocale, exists, resolveAppLanguage, t, translatorFor } from ".";

const phone = (languageCode: string, regionCode: string) => [
  { languageCode, regionCode, languageTag: `${languageCode}-${regionCode}` },
];

test("the phone's first language decides between Chinese and English", () => {
  const resolved = [phone("zh", "TW"), phone("ja", "JP"), []].map((locales) => {
    device.setLocales(locales);
    return resolveAppLanguage("system");
  });
  expect(resolved).toEqual(["zh-CN", "en", "en"]);
  expect(resolveAppLanguage("zh-CN")).toBe("zh-CN");
});

test("texts follow the language, and a translator can stay with one", async () => {
  await changeLanguage("zh-CN");
  expect([currentLocale(), t("common.cancel"), translatorFor("en")("common.cancel")]).toEqual([
    "zh-CN",
    "取消",
    "Cancel",
  ]);
  await changeLanguage("en");
  expect([currentLocale(), t("common.cancel")]).toEqual(["en", "Cancel"]);
});

test("values go in as they are: not escaped, not filled again, no way to other texts or options", () => {
  const open = (url: string) => t("compatibility.openWebsiteFailed", { url, lng: "zh-CN", context: "x" });
  for (const url of ["<a&b>", "{{url}} $&", "$t(common.cancel)"]) expect(open(url)).toContain(url);
});

test("a Chinese text sets Latin names apart, but not Chinese ones", () => {
  const chinese = translatorFor("zh-CN");
  const texts = ["米拉", "Juno"].flatMap((name) =>
    ["hippocampus.introTitle", "being.editAccessibility"].map((key) => chinese(key, { name })),
  );
  expect(texts).toEqual(["想让米拉有什么不同？", "编辑米拉", "想让 Juno 有什么不同？", "编辑 Juno"]);
});

test.each([
  ["דנה", "编辑 \u2068דנה\u2069", "Edit \u2068דנה\u2069"],
  ["ليلى 2", "编辑 \u2068ليلى 2\u2069", "Edit \u2068ليلى 2\u2069"],
  ["Zoë", "编辑 Zoë", "Edit Zoë"],
])("%s keeps the order of the sentence around it", (name, chinese, english) => {
  const texts = (["zh-CN", "en"] as const).map((language) =>
    translatorFor(language)("being.editAccessibility", { name }),
  );
  expect(texts).toEqual([chinese, english]);
});

test("a key without a text shows itself or the default, and a group of texts is no text", () => {
  expect([t("common.nothing"), t("common.nothing", { defaultValue: "x" }), t("errors.ws")]).toEqual([
    "common.nothing",
    "x",
    "errors.ws",
  ]);
  expect(["errors.ws.APP-CONTENT-001", "errors.ws", "errors.ws.constructor"].map(exists)).toEqual([true, false, false]);
});

test("the count chooses the plural form, also on engines without plural rules", () => {
  const forms = () => [1, 2].map((count) => t("timeZone.cooldownDays", { count }));
  const { PluralRules } = Intl;
  expect(forms()).toEqual(["You can change it again in 1 day.", "You can change it again in 2 days."]);
  jest.isolateModules(() => {
    Object.assign(Intl, { PluralRules: undefined });
    const fresh = jest.requireActual<typeof I18n>(".");
    expect([1, 2].map((count) => fresh.translatorFor("zh-CN")("timeZone.cooldownDays", { count }))).toEqual([
      "1 天后可以再次修改。",
      "2 天后可以再次修改。",
    ]);
  });
  Object.assign(Intl, { PluralRules });
});

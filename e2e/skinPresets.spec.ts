import type { Page } from "@playwright/test";
import { presetArtifact, presetKeys, presetProject } from "../server/presets";
import { expect, galleryTest as test } from "./fixtures";

type Text = { text: string; color: number[]; box: { x: number; y: number; width: number; height: number } };

/** Every text in sight, with its colour; symbols are drawn as letters too, and left out. */
const textsOf = (page: Page) =>
  page.evaluate(() => {
    const found: Text[] = [];
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node.textContent?.trim() ?? "";
      const owner = node.parentElement!;
      const { color, fontFamily } = getComputedStyle(owner);
      if (!text || /feather|ionicons/i.test(fontFamily)) continue;
      const range = document.createRange();
      range.selectNodeContents(node);
      const { x, y, width, height } = range.getBoundingClientRect();
      const isInSight = [0.1, 0.5, 0.9].every((part) => {
        const front = document.elementFromPoint(x + width / 2, y + height * part);
        return front && (front.contains(owner) || owner.contains(front));
      });
      if (!isInSight) continue;
      const [red = 0, green = 0, blue = 0, alpha = 1] = color.match(/[\d.]+/g)!.map(Number);
      let opacity = alpha;
      for (let one: Element | null = owner; one; one = one.parentElement) opacity *= +getComputedStyle(one).opacity;
      if (opacity > 0) found.push({ text, color: [red, green, blue, opacity], box: { x, y, width, height } });
    }
    return found;
  });

/** The contrast that each text has nearly everywhere: a star or a fine line behind a letter does no harm. */
const contrastsOf = (page: Page, ground: string, texts: Text[]) =>
  page.evaluate(
    async ([picture, all]) => {
      const image = Object.assign(new Image(), { src: `data:image/png;base64,${picture}` });
      await image.decode();
      const canvas = Object.assign(document.createElement("canvas"), { width: image.width, height: image.height });
      const context = canvas.getContext("2d", { willReadFrequently: true })!;
      context.drawImage(image, 0, 0);
      const light = (color: number[]) => {
        const [red = 0, green = 0, blue = 0] = color.map((part) =>
          part <= 10 ? part / 255 / 12.92 : ((part / 255 + 0.055) / 1.055) ** 2.4,
        );
        return 0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05;
      };
      return all.map(({ color: [red = 0, green = 0, blue = 0, opacity = 1], box }) => {
        const { data } = context.getImageData(box.x, box.y, Math.max(1, box.width), Math.max(1, box.height));
        const contrasts: number[] = [];
        for (let at = 0; at < data.length; at += 4) {
          const behind = [...data.subarray(at, at + 3)];
          const ink = [red, green, blue].map((part, index) => part * opacity + behind[index]! * (1 - opacity));
          const [one, other] = [light(ink), light(behind)];
          contrasts.push(Math.max(one, other) / Math.min(one, other));
        }
        return contrasts.sort((one, other) => one - other)[Math.floor(contrasts.length / 10)]!;
      });
    },
    [ground, texts] as const,
  );

for (const key of presetKeys) {
  test(`every text of ${key} can be read, by day and by night`, async ({ page }) => {
    const skin = await presetArtifact(presetProject(key), "web");
    await page.addInitScript((artifact) => void (globalThis.skinToShow = artifact), skin);
    await page.goto("/skins/sample");
    await page.getByTestId("sample").waitFor();
    await page.addStyleTag({ content: "* { pointer-events: auto !important }" });
    const pages = await page.evaluate(() => globalThis.samplePages.filter(({ scene }) => scene === "root"));

    const faint = new Set<string>();
    for (const colorScheme of ["light", "dark"] as const) {
      await page.emulateMedia({ colorScheme });
      for (const { id, scene, state } of pages) {
        await page.evaluate((sample) => globalThis.showSample({ ...sample, language: "en" }), { scene, state });
        const texts = await textsOf(page);
        const style = "* { -webkit-text-fill-color: transparent !important }";
        const contrasts = await contrastsOf(page, (await page.screenshot({ style })).toString("base64"), texts);
        contrasts.forEach((contrast, index) => {
          if (contrast < 4.5) faint.add(`${id} ${colorScheme}: ${texts[index]!.text} ${contrast.toFixed(2)}`);
        });
        expect(texts.length).toBeGreaterThan(1);
      }
    }
    expect([...faint]).toEqual([]);
  });
}

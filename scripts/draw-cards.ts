/** Draws the theater's own character cards and writes their stories into them, as files that anyone can import. */
import { writeFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import UPNG from "upng-js";
import { demoCards } from "../server/demo/stories";
import { withCharacterCard } from "../server/features/roleplay/cards";
import { cards } from "./art/cards";
import { cleanBrushes } from "./art/paint";
import { findBrowser } from "./browser";

const COLOURS = 128;

async function main(): Promise<void> {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({ deviceScaleFactor: 0.5 });
  for (const [name, story] of Object.entries(demoCards)) {
    cleanBrushes();
    const { width, height, svg } = cards[name]!();
    await page.setViewportSize({ width, height });
    await page.setContent(
      `<body style="margin:0"><svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${svg}</svg>`,
    );
    const image = UPNG.decode(new Uint8Array(await page.screenshot()).buffer);
    const png = Buffer.from(UPNG.encode(UPNG.toRGBA8(image), image.width, image.height, COLOURS));
    writeFileSync(`server/demo/cards/${name}.png`, withCharacterCard(png, story));
  }
  await browser.close();
}

void main();

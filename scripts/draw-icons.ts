import { writeFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import { themeColors } from "../src/slots/theme/colors";
import { ostrelLogoGeometry as mark } from "../src/slots/theme/logoGeometry";
import { findBrowser } from "./browser";

const SIDE = 1024;
const [, , MARK_WIDTH, MARK_HEIGHT] = mark.viewBox.split(" ").map(Number) as [number, number, number, number];

type Look = { heart: string; outline?: string; wires: string; weight?: number };

/** Draws the mark in the middle, with the given width. Small icons need heavier lines. */
function draw(width: number, { heart, outline = heart, wires, weight = 1 }: Look, ground = "none"): string {
  const scale = width / MARK_WIDTH;
  const [left, top] = [(SIDE - width) / 2, (SIDE - MARK_HEIGHT * scale) / 2];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIDE}" height="${SIDE}" stroke-linecap="round" stroke-linejoin="round">
    <rect width="${SIDE}" height="${SIDE}" fill="${ground}"/>
    <g transform="translate(${left} ${top}) scale(${scale})" fill="none">
      <path d="${mark.heart}" fill="${heart}" stroke="${outline}" stroke-width="${mark.outline * weight}"/>
      ${mark.wires.map((points) => `<polyline points="${points}" stroke="${wires}" stroke-width="${mark.wire * weight}"/>`).join("")}
      ${mark.dots.map(({ x, y }) => `<circle cx="${x}" cy="${y}" r="${mark.dot * weight}" fill="${wires}"/>`).join("")}
    </g>
  </svg>`;
}

const { light, dark } = themeColors;
const onAccent = { heart: light.onAccent, wires: light.accentSolid, weight: 1.6 };
const inApp = (look: typeof light) => ({
  heart: look.brandMark.fill,
  outline: look.brandMark.stroke,
  wires: look.brandMark.stroke,
});

const icons = {
  "icon.png": draw(600, onAccent, light.accentSolid),
  // Android cuts its icons to any shape, and keeps only the middle two thirds for certain.
  "icon-foreground.png": draw(430, onAccent),
  "icon-monochrome.png": draw(430, { heart: "none", outline: "#FFF", wires: "#FFF", weight: 1.8 }),
  "favicon.png": draw(980, { heart: light.accentSolid, wires: light.onAccent, weight: 2 }),
  "splash.png": draw(980, inApp(light)),
  "splash-dark.png": draw(980, inApp(dark)),
};

/** Draws the pictures that the system shows for the app, from the mark and the colours that the app itself uses. */
async function main(): Promise<void> {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({ viewport: { width: SIDE, height: SIDE } });
  for (const [name, picture] of Object.entries(icons)) {
    await page.setContent(`<body style="margin:0">${picture}`);
    writeFileSync(`assets/${name}`, await page.screenshot({ omitBackground: true }));
  }
  await browser.close();
}

void main();

import { mkdir, writeFile } from "node:fs/promises";
import { join, resolve } from "node:path";
import type { UIArtifact } from "@ostrel/loom-ui";
import { chromium, type Browser, type Page } from "@playwright/test";
import { presetArtifact, presetKeys, presetProject } from "../server/presets";
import { findOrInstallBrowser, openPage } from "./browser";
import { serveWebApp } from "./webApp";

const SIZES = { small: [320, 568], standard: [390, 844], large: [430, 932] } as const;
const SCHEMES = ["light", "dark"] as const;
const GALLERY = ["root", "drawer", "phone-list", "phone-conversation", "phone-me", "product"];
/** The width of a card in the list of skins. */
const CARD = { width: 318, height: 400 };

type Look = { colorScheme: "light" | "dark"; width: number; height: number; scale?: number };

async function openSample(browser: Browser, baseURL: string, look: Look, skin?: UIArtifact): Promise<Page> {
  const { colorScheme, width, height, scale: deviceScaleFactor = 1 } = look;
  const page = await openPage(browser, { baseURL, viewport: { width, height }, colorScheme, deviceScaleFactor });
  if (skin) await page.addInitScript((artifact) => void (globalThis.skinToShow = artifact), skin);
  await page.goto("/skins/sample");
  await page.getByTestId("sample").waitFor();
  return page;
}

const show = (page: Page, sample: Parameters<typeof showSample>[0]) =>
  page.evaluate((asked) => globalThis.showSample(asked), sample);

/** Lets the browser encode the picture. */
async function asWebP(page: Page, png: Buffer): Promise<Buffer> {
  const encoded = await page.evaluate(async (data) => {
    const image = new Image();
    image.src = `data:image/png;base64,${data}`;
    await image.decode();
    const canvas = Object.assign(document.createElement("canvas"), { width: image.width, height: image.height });
    canvas.getContext("2d")!.drawImage(image, 0, 0);
    return canvas.toDataURL("image/webp", 0.78);
  }, png.toString("base64"));
  return Buffer.from(encoded.slice(encoded.indexOf(",") + 1), "base64");
}

/** The pictures that the gallery of skins shows of a preset. */
async function publish(browser: Browser, baseURL: string, key: string, skin: UIArtifact): Promise<void> {
  const folder = resolve("server/presets", key);
  // A skin that is always dark looks the same by day.
  const schemes = key === "nightferry" ? (["dark"] as const) : SCHEMES;
  for (const colorScheme of schemes) {
    const page = await openSample(browser, baseURL, { colorScheme, width: 390, height: 844, scale: 1.5 }, skin);
    const card = await openSample(browser, baseURL, { colorScheme, ...CARD, scale: 2 }, skin);
    for (const language of ["zh-CN", "en"] as const) {
      const save = async (name: string, png: Buffer) =>
        writeFile(join(folder, `${language}.${colorScheme}.${name}.webp`), await asWebP(page, png));
      for (const id of GALLERY) {
        await show(page, { language, scene: "root", state: id === "root" ? undefined : id });
        await save(id, await page.screenshot());
      }
      await show(card, { language, scene: "root", card: true });
      await save("overview", await card.getByTestId("ui-studio-preview-capture").screenshot());
    }
    await page.close();
    await card.close();
  }
  console.log(folder);
}

/** What the README shows: the look that the app comes with. */
async function pictureReadme(browser: Browser, baseURL: string): Promise<void> {
  const page = await openSample(browser, baseURL, { colorScheme: "light", width: 390, height: 844, scale: 1.5 });
  for (const state of ["phone-list", "phone-conversation"]) {
    await show(page, { language: "en", scene: "root", state });
    await writeFile(resolve("docs", `${state}.webp`), await asWebP(page, await page.screenshot()));
  }
  await page.close();
}

/** Every sample page, in both schemes and all sizes. */
async function takeAll(browser: Browser, baseURL: string, name: string, only: string, skin?: UIArtifact) {
  const folder = resolve("dist/skins", name);
  await mkdir(folder, { recursive: true });
  const looks = SCHEMES.flatMap((colorScheme) =>
    Object.entries(SIZES).map(([size, [width, height]]) => ({ colorScheme, size, width, height })),
  );
  const take = async ({ size, ...look }: (typeof looks)[number]) => {
    const page = await openSample(browser, baseURL, look, skin);
    const pages = await page.evaluate(() => globalThis.samplePages);
    for (const { id, scene, state } of pages.filter((one) => one.id.includes(only))) {
      await show(page, { scene, state, language: "en" });
      await page.screenshot({ path: join(folder, `${id.replace(":", "-")}-${size}-${look.colorScheme}.png`) });
    }
    await page.close();
  };
  await Promise.all(looks.map(take));
  console.log(folder);
}

/**
 * `npm run skins -- letters root` takes pictures of Letters on all sample pages whose name holds "root"; "system" is
 * the built-in look. `npm run skins -- letters --publish` takes those that the server publishes, and
 * "system" with it those of the README.
 */
async function main(): Promise<void> {
  const [name = "system", only = ""] = process.argv.slice(2);
  const keys = name === "all" ? presetKeys : [name];
  // A gallery that is running already saves the time to build one.
  const running = process.env.OSTREL_GALLERY_URL;
  const app = running ? { url: running, close: async () => undefined } : await serveWebApp("e2e/gallery");
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    for (const key of keys) {
      const skin = key === "system" ? undefined : await presetArtifact(presetProject(key), "web");
      if (only === "--publish") await (skin ? publish(browser, app.url, key, skin) : pictureReadme(browser, app.url));
      else await takeAll(browser, app.url, key, only, skin);
    }
  } finally {
    await browser.close();
    await app.close();
  }
}

void main();

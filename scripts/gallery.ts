import { globSync } from "node:fs";
import { basename, resolve } from "node:path";
import { chromium, type Page } from "@playwright/test";
import { findOrInstallBrowser, openPage } from "./browser";
import { serveWebApp } from "./webApp";

const ROUTES = "e2e/gallery";
const PICTURES = resolve("dist/gallery");
const SCREEN = { width: 390, height: 844 };
const TALLEST = 8_000;

/** The addresses of pages without a parameter. Pages with one are found through links on their folder's first page. */
function firstAddresses(pattern: string): string[] {
  return globSync("**/*.tsx", { cwd: ROUTES })
    .filter((file) => !basename(file).startsWith("_") && !file.includes("["))
    .filter((file) => `/${file}`.includes(pattern) || basename(file) === "index.tsx")
    .map((file) => `/${file.replace(/(\/?index)?\.tsx$/, "")}`)
    .sort();
}

/** Makes the screen as large as the page's content, so that one picture shows every state. */
async function takePicture(page: Page, path: string): Promise<void> {
  const size = await page.evaluate(() => {
    const scrolling = Array.from(document.querySelectorAll("*")).filter((element) =>
      /auto|scroll/.test(getComputedStyle(element).overflowY),
    );
    return {
      width: innerWidth + Math.max(0, ...scrolling.map((element) => element.scrollWidth - element.clientWidth)),
      height: innerHeight + Math.max(0, ...scrolling.map((element) => element.scrollHeight - element.clientHeight)),
    };
  });
  await page.setViewportSize({ ...size, height: Math.min(size.height, TALLEST) });
  await page.screenshot({ path });
  await page.setViewportSize(SCREEN);
  console.log(path);
}

async function visit(page: Page, colorScheme: string, pattern: string): Promise<void> {
  const addresses = new Set(firstAddresses(pattern));
  for (const address of addresses) {
    await page.goto(address, { waitUntil: "networkidle" });
    // Some pages first fill the local database.
    await page.waitForFunction(() => document.querySelector("#root")?.textContent);
    const links = await page.locator("a[href^='/']").evaluateAll((all) => all.map((link) => link.getAttribute("href")));
    for (const link of links) if (link?.includes(pattern)) addresses.add(link);
    const name = address.slice(1).replaceAll("/", "-") || "index";
    if (address.includes(pattern)) await takePicture(page, `${PICTURES}/${name}-${colorScheme}.png`);
  }
}

/**
 * `npm run gallery -- Menu` takes pictures of the gallery's pages whose address contains "Menu", light and dark. For
 * what lies around the components, gallery pages use plain `style`: only utility classes that `src` uses exist.
 */
async function main(): Promise<void> {
  const pattern = process.argv[2] ?? "";
  const app = await serveWebApp(ROUTES);
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const visits = (["light", "dark"] as const).map(async (colorScheme) => {
      const page = await openPage(browser, { baseURL: app.url, viewport: SCREEN, colorScheme });
      await visit(page, colorScheme, pattern);
    });
    await Promise.all(visits);
  } finally {
    await browser.close();
    await app.close();
  }
}

void main();

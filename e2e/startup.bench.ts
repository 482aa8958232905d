import { chromium, type Page } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer } from "../server";

const ROUNDS = 5;
const WARM_UPS = 2;
/** About what a phone of the middle class has of this machine's speed. */
const SLOWDOWN = 4;

/** The deliberate delay, whose random part is left out here. */
const DELAY_MS = 500;
const LATENCY_MS = 200;

/**
 * The brand's first sight, signed in, against an app that draws one word; and the first screen that takes touches,
 * against the brand's time and the deliberate delay, on a network with latency.
 */
export default async function bench(): Promise<void> {
  const server = await startServer();
  const [app, empty] = await Promise.all([serveWebApp(), serveWebApp("app", "e2e/emptyApp")]);
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 }, reducedMotion: "reduce" });
    await page.addInitScript(() => {
      const { random } = Math;
      Math.random = () => random() / 1000;
    });
    await page.addInitScript(markUsable);
    await page.addInitScript((environment) => (globalThis.ostrelEnvironment = environment), {
      apiBaseUrl: server.url,
      webSocketUrl: server.wsUrl,
    });
    const { email, password } = server.control.createAccount();
    await page.goto(app.url);
    await page.getByText("Email", { exact: true }).click();
    await page.getByRole("textbox", { name: "Email" }).fill(email);
    await page.getByRole("textbox", { name: "Password" }).fill(password);
    await page.getByRole("button", { name: "Sign in" }).click();
    await page.getByRole("button", { name: "I'm an adult" }).click();

    const throttle = await page.context().newCDPSession(page);
    await throttle.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    const { brand } = await fastest(page, app.url);
    const floor = await fastest(page, empty.url);
    console.log(`bench start-to-brand ${(brand / floor.brand).toFixed(2)} budget 2`);
    await throttle.send("Network.emulateNetworkConditions", {
      offline: false,
      latency: LATENCY_MS,
      downloadThroughput: -1,
      uploadThroughput: -1,
    });
    const start = await fastest(page, app.url);
    console.log(`bench start-after-brand ${(start.usable / (start.brand + DELAY_MS)).toFixed(2)} budget 1.05`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), empty.close(), server.close()]);
  }
}

/** Runs in the page: asked from outside, it answers once it is idle. */
function markUsable(): void {
  const observer = new MutationObserver(() => {
    if (!document.querySelector("#root")?.textContent) return;
    if (document.querySelector('[data-testid="startup-cover"]')) return;
    performance.mark("usable");
    observer.disconnect();
  });
  observer.observe(document, { childList: true, subtree: true });
}

/**
 * The page's own times, each the least of several starts. The first starts fill the browser's cache, as a phone has code,
 * fonts and database installed.
 */
async function fastest(page: Page, url: string): Promise<{ brand: number; usable: number }> {
  const best = { brand: Infinity, usable: Infinity };
  for (let round = -WARM_UPS; round < ROUNDS; round++) {
    await page.goto(url, { waitUntil: "commit" });
    // Nothing is drawn before the brand.
    const times = await page.waitForFunction(() => {
      const marks = ["first-contentful-paint", "usable"].map(
        (name) => performance.getEntriesByName(name)[0]?.startTime,
      );
      return marks.every(Boolean) && marks;
    });
    const [brand, usable] = (await times.jsonValue()) as [number, number];
    if (round < 0) continue;
    best.brand = Math.min(best.brand, brand);
    best.usable = Math.min(best.usable, usable);
  }
  return best;
}

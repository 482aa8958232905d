import { chromium, type Page } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer } from "../server";

const ROUNDS = 10;
const WARM_UPS = 2;
const PAUSE_MS = 500;
/** Slows the browser down to about the speed of a mid-range phone. */
const SLOWDOWN = 4;

/** The least time that the app shows its brand on purpose. The random time that it adds is turned off here. */
const DELAY_MS = 500;
const LATENCY_MS = 200;

/**
 * Measures the start of a signed-in app: first the time until the brand shows, compared with an app that draws one
 * word. Then, on a network with latency, the time until the first usable screen, compared with the brand's time plus
 * the app's deliberate delay.
 */
export default async function bench(): Promise<void> {
  const server = await startServer();
  const [app, empty] = await Promise.all([serveWebApp(), serveWebApp("app", "e2e/emptyApp")]);
  // A profile of its own: a private window's cache has no room for the app's code.
  const browser = await chromium.launchPersistentContext("", {
    executablePath: await findOrInstallBrowser(),
    args: ["--disk-cache-size=1000000000"],
    viewport: { width: 390, height: 844 },
    reducedMotion: "reduce",
  });
  try {
    const page = await browser.newPage();
    await page.addInitScript(() => {
      const { random } = Math;
      Math.random = () => random() / 1000;
    });
    await page.addInitScript(reportStart);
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

    const throttle = await browser.newCDPSession(page);
    await throttle.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    const [{ brand }, floor] = await fastest(page, app.url, empty.url);
    console.log(`bench start-to-brand ${(brand / floor!.brand).toFixed(2)} budget 2`);
    await throttle.send("Network.emulateNetworkConditions", {
      offline: false,
      latency: LATENCY_MS,
      downloadThroughput: -1,
      uploadThroughput: -1,
    });
    const [start] = await fastest(page, app.url);
    console.log(`bench start-after-brand ${(start.usable / (start.brand + DELAY_MS)).toFixed(2)} budget 1.05`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), empty.close(), server.close()]);
  }
}

/** Runs in the page and reports the times by itself: asking for them would slow the page down. */
function reportStart(): void {
  const brand = new Promise<number>((resolve) => {
    // Nothing is drawn before the brand.
    new PerformanceObserver((paints) => {
      for (const { startTime } of paints.getEntriesByName("first-contentful-paint")) resolve(startTime);
    }).observe({ type: "paint", buffered: true });
  });
  const usable = new Promise<number>((resolve) => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector("#root")?.textContent) return;
      if (document.querySelector('[data-testid="startup-cover"]')) return;
      resolve(performance.now());
      observer.disconnect();
    });
    observer.observe(document, { childList: true, subtree: true });
  });
  void Promise.all([brand, usable]).then((times) => console.info("started", ...times));
}

type Start = { brand: number; usable: number };

/**
 * The shortest times of several starts of each page, which take turns. The first starts only fill the browser's cache,
 * since a phone has the code, fonts and database installed.
 */
async function fastest(page: Page, ...urls: [string, ...string[]]): Promise<[Start, ...Start[]]> {
  const best = urls.map(() => ({ brand: Infinity, usable: Infinity })) as [Start, ...Start[]];
  for (let round = -WARM_UPS; round < ROUNDS; round++) {
    for (const [place, url] of urls.entries()) {
      const report = page.waitForEvent("console", (message) => message.text().startsWith("started "));
      await page.goto(url, { waitUntil: "commit" });
      const [brand, usable] = (await report).text().split(" ").slice(1).map(Number) as [number, number];
      // Waits, so that work after one start doesn't slow down the next.
      await page.goto("about:blank");
      await page.waitForTimeout(PAUSE_MS);
      if (round < 0) continue;
      const least = best[place]!;
      best[place] = { brand: Math.min(least.brand, brand), usable: Math.min(least.usable, usable) };
    }
  }
  return best;
}

import { chromium, type Page } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer } from "../server";

const ROUNDS = 5;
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

async function fastest(page: Page, url: string): Promise<{ brand: number; usable: number }> {
  let best = { brand: Infinity, usable: Infinity };
  for (let round = 0; round < ROUNDS; round++) {
    await page.goto(url, { waitUntil: "commit" });
    const brand = await timeOf(page, () => document.querySelector("#root")?.textContent && performance.now());
    const usable = await timeOf(
      page,
      () => !document.querySelector('[data-testid="startup-cover"]') && performance.now(),
    );
    if (usable < best.usable) best = { brand, usable };
  }
  return best;
}

/** The page's own time, as an answer from outside has to wait until the page is idle. */
async function timeOf(page: Page, seen: () => unknown): Promise<number> {
  return Number(await (await page.waitForFunction(seen)).jsonValue());
}

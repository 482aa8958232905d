import { chromium, type Page } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer } from "../server";

const ROUNDS = 5;
/** About what a phone of the middle class has of this machine's speed. */
const SLOWDOWN = 4;

/** From the first request to the first screen that takes touches, signed in, against an app that draws one word. */
export default async function bench(): Promise<void> {
  const server = await startServer();
  const [app, empty] = await Promise.all([serveWebApp(), serveWebApp("app", "e2e/emptyApp")]);
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 }, reducedMotion: "reduce" });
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
    const ours = await fastest(page, app.url, () => !document.querySelector('[data-testid="startup-cover"]'));
    const floor = await fastest(page, empty.url, () => true);
    console.log(`bench start-to-first-screen ${(ours / floor).toFixed(2)} budget 1.5`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), empty.close(), server.close()]);
  }
}

async function fastest(page: Page, url: string, isUsable: () => boolean): Promise<number> {
  let best = Infinity;
  for (let round = 0; round < ROUNDS; round++) {
    await page.goto(url, { waitUntil: "commit" });
    await page.waitForFunction(() => document.querySelector("#root")?.textContent);
    await page.waitForFunction(isUsable);
    best = Math.min(best, await page.evaluate(() => performance.now()));
  }
  return best;
}

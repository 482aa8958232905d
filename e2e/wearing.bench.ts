import { chromium, type Page } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer, type TestServer } from "../server";
import { signIn } from "./openChat";

const PATIENCE_MS = 1_000;

const PAPER = "--color-ostrel-surface";

/** The time from the press on a skin that this device has never worn until the first frame in its colours. */
async function timeToWear(page: Page, name: string): Promise<number> {
  const button = await page.getByRole("button", { name: `Use “${name}”` }).elementHandle();
  const before = await button!.evaluate((element, paper) => {
    const state = { color: getComputedStyle(element).getPropertyValue(paper), time: performance.now() };
    (element as HTMLElement).click();
    return state;
  }, PAPER);
  const worn = await page.waitForFunction(
    ({ element, paper, color }) => getComputedStyle(element!).getPropertyValue(paper) !== color && performance.now(),
    { element: button, paper: PAPER, color: before.color },
    { polling: "raf" },
  );
  return Number(await worn.jsonValue()) - before.time;
}

/** The slowest of the ready-made skins, each put on for the first time, compared with the time that users wait. */
async function measureWearing(page: Page, server: TestServer, url: string): Promise<number> {
  const account = server.control.createAccount();
  server.control.publishSettings({ contact: { skinStudioEntryVisible: true } }, account.userId);
  await server.control.publishPresets();
  await signIn(page, server, account);
  await page.goto(url);
  await page.getByRole("tab", { name: "Me" }).click();
  for (const name of ["Long chats", "Open your chats", "Skins"]) {
    await page.getByRole("button", { name, exact: true }).click();
  }
  const times: number[] = [];
  for (const name of ["Ink Pop", "Letters", "Night Ferry"]) {
    await page.getByRole("button", { name: `Use “${name}”` }).scrollIntoViewIfNeeded();
    times.push(await timeToWear(page, name));
    await page.getByRole("button", { name: `In use “${name}”` }).waitFor();
  }
  return Math.max(...times);
}

export default async function bench(): Promise<void> {
  const server = await startServer();
  const app = await serveWebApp();
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 }, reducedMotion: "reduce" });
    await page.addInitScript((environment) => (globalThis.ostrelEnvironment = environment), {
      apiBaseUrl: server.url,
      webSocketUrl: server.wsUrl,
    });
    const time = await measureWearing(page, server, app.url);
    console.log(`bench skin-put-on ${(time / PATIENCE_MS).toFixed(2)} budget 1`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), server.close()]);
  }
}

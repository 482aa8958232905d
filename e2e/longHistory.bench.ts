import { chromium, type Browser } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer, type TestServer } from "../server";
import { button, goToChats } from "./fixtures";
import { signIn } from "./openChat";

const CHAT_LENGTH = 500;
const FILLS = 3;
const SEARCHES = 4;
const PAUSE_MS = 500;

/**
 * Compares an account with 200,000 messages in long chats with one that has 500. Measures the first start on a new
 * device until the contacts are there, and a search right after a start: for a word in all messages, and for a word in
 * the oldest one only.
 */
export default async function bench(): Promise<void> {
  const server = await startServer();
  const app = await serveWebApp();
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const short = await measure(1, browser, app.url, server);
    const long = await measure(400, browser, app.url, server);
    console.log(`bench first-fill-of-200000 ${(long.start / short.start).toFixed(2)} budget 2`);
    console.log(`bench chat-search-of-200000 ${(long.common / short.common).toFixed(2)} budget 1.5`);
    console.log(`bench chat-search-for-the-oldest ${(long.rare / short.rare).toFixed(2)} budget 1.5`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), server.close()]);
  }
}

async function measure(chats: number, browser: Browser, baseURL: string, server: TestServer) {
  const account = server.control.createAccount();
  const being = server.control.addBeing(account.userId, { name: "Mira" });
  for (let chat = 0; chat < chats; chat++) {
    const line = (place: number) =>
      `${chat + place === 0 ? "A heron" : "Nobody"} stood by the mill while we talked about bread, sleep and the weather.`;
    server.control.addChat(
      account.userId,
      being.id,
      Array.from({ length: CHAT_LENGTH }, (_, place) => line(place)),
    );
  }

  const least = { start: Infinity, common: Infinity, rare: Infinity };
  const newDevice = async () => {
    const context = await browser.newContext({
      baseURL,
      viewport: { width: 390, height: 844 },
      reducedMotion: "reduce",
    });
    await context.addInitScript((environment) => (globalThis.ostrelEnvironment = environment), {
      apiBaseUrl: server.url,
      webSocketUrl: server.wsUrl,
    });
    const page = await context.newPage();
    await signIn(page, server, account);
    const startedAt = performance.now();
    await page.goto("/");
    await button(page, "Mira").first().waitFor();
    least.start = Math.min(least.start, performance.now() - startedAt);
    return page;
  };
  for (let fill = 1; fill < FILLS; fill++) await (await newDevice()).context().close();

  const page = await newDevice();
  // The app starts in the long chats from now on.
  await goToChats(page);
  await button(page, "Open your chats").waitFor();
  await page.waitForTimeout(PAUSE_MS);
  /** Gives the time since the last letter was typed, including the app's pause before it searches. */
  const search = async (word: string, hit: string) => {
    await page.goto("/");
    await button(page, "Open your chats").click();
    await button(page, "Search chats").click();
    await page.getByRole("textbox").last().fill(word);
    const startedAt = performance.now();
    await page.getByText(hit).filter({ visible: true }).first().waitFor({ timeout: 120_000 });
    return performance.now() - startedAt;
  };
  // The oldest message arrives last, so this waits until the device has all of them.
  await search("heron", "A heron stood");
  for (let round = 0; round < SEARCHES; round++) {
    least.common = Math.min(least.common, await search("bread", "we talked about"));
    least.rare = Math.min(least.rare, await search("heron", "A heron stood"));
  }
  await page.context().close();
  return least;
}

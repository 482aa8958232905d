import { chromium, type Browser } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer, type TestServer } from "../server";
import { openChat } from "./openChat";

const ROUNDS = 5;
const PIECES = 40;
/** Two frames, so that each piece is drawn by itself. */
const PACE_MS = 33;
const WORDS = "The **evening** was quiet, and so was the `street` below the window. ";

/**
 * Measures what one piece of a reply costs: in a chat with 1,000 loaded messages against one with 10, and while the
 * reader is further up against a reply in sight.
 */
export default async function bench(): Promise<void> {
  const server = await startServer();
  const app = await serveWebApp();
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const long = await openChatOf(1000, browser, app.url, server);
    const short = await openChatOf(10, browser, app.url, server);
    const times = { long: Infinity, short: Infinity };
    for (let round = 0; round < ROUNDS; round++) {
      times.long = Math.min(times.long, await long.stream());
      times.short = Math.min(times.short, await short.stream());
    }
    console.log(`bench streamed-piece ${(times.long / times.short).toFixed(2)} budget 1.3`);
    await long.page.mouse.move(195, 400);
    await long.page.mouse.wheel(0, -8000);
    await long.page.waitForTimeout(1500);
    let outOfSight = Infinity;
    for (let round = 0; round < ROUNDS; round++) outOfSight = Math.min(outOfSight, await long.stream());
    console.log(`bench streamed-piece-out-of-sight ${(outOfSight / times.long).toFixed(2)} budget 0.1`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), server.close()]);
  }
}

/** Gives the function that streams one reply into the chat, and measures what a piece costs the page. */
async function openChatOf(count: number, browser: Browser, baseURL: string, server: TestServer) {
  const page = await browser.newPage({ baseURL, viewport: { width: 390, height: 844 }, reducedMotion: "reduce" });
  await page.addInitScript((environment) => (globalThis.ostrelEnvironment = environment), {
    apiBaseUrl: server.url,
    webSocketUrl: server.wsUrl,
  });
  const { userId, beingId, chatId } = await openChat(page, server, ["Good evening"]);
  // What arrives while a chat is open stays loaded.
  const messages = Array.from({ length: count - 1 }, (_, place) => ({
    id: server.control.newId(),
    being_id: beingId,
    chat_id: chatId,
    role: place % 2 ? ("user" as const) : ("assistant" as const),
    text: `Line ${place + 2}`,
    created_at: Date.now() + place,
  }));
  server.control.write(userId, { messages });
  await page.getByText(`Line ${count}`, { exact: true }).waitFor();

  const devtools = await page.context().newCDPSession(page);
  // The time that the page's thread really ran, however busy the machine is.
  await devtools.send("Performance.enable", { timeDomain: "threadTicks" });
  const workTime = async () => {
    const { metrics } = await devtools.send("Performance.getMetrics");
    return metrics.find(({ name }) => name === "TaskDuration")!.value;
  };

  const stream = async () => {
    const reply = { type: "assistant_stream", chat_id: chatId, being_id: beingId, request_id: server.control.newId() };
    const say = async (pieces: number, done = false) => {
      server.control.send(userId, { ...reply, text: WORDS.repeat(pieces), done });
      await page.waitForTimeout(PACE_MS);
    };
    await say(1);
    // Waits until the reply's row is there and the list has scrolled to it.
    await page.waitForTimeout(1500);
    const before = await workTime();
    for (let piece = 2; piece <= PIECES; piece++) await say(piece);
    const time = (await workTime()) - before;
    await say(PIECES, true);
    await page.waitForTimeout(1500);
    return time;
  };
  return { page, stream };
}

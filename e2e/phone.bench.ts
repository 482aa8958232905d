import { chromium, type Browser } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";
import { startServer, type TestServer } from "../server";
import { signIn } from "./openChat";

const ROUNDS = 6;
const ARRIVALS = 8;
/** Long enough for each message to be stored and drawn by itself. */
const PACE_MS = 300;
const BURST = 50;
const BURST_PACE_MS = 20;

/**
 * Compares the phone of an account with 50,000 messages with one that has 50. Measures how long its contacts and a
 * conversation take to open, and what new messages cost with 300 rows loaded, against 10. Then compares how long the
 * last of 50 messages takes to show, written by a being within a second, with a single message.
 */
export default async function bench(): Promise<void> {
  const server = await startServer();
  const app = await serveWebApp();
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const long = await openPhone(50_000, browser, app.url, server);
    const short = await openPhone(50, browser, app.url, server);
    const opening = { long: Infinity, short: Infinity };
    for (let round = 0; round < ROUNDS; round++) {
      opening.long = Math.min(opening.long, await long.open());
      opening.short = Math.min(opening.short, await short.open());
    }
    console.log(`bench phone-opens ${(opening.long / opening.short).toFixed(2)} budget 1.2`);
    // What arrives while a conversation is open stays loaded.
    await long.receive(1, 290);
    const arriving = { long: Infinity, short: Infinity };
    for (let round = 0; round < ROUNDS; round++) {
      arriving.long = Math.min(arriving.long, await long.receive(ARRIVALS));
      arriving.short = Math.min(arriving.short, await short.receive(ARRIVALS));
      // A conversation that is opened again has only its first rows loaded.
      await short.open();
    }
    console.log(`bench phone-message-arrives ${(arriving.long / arriving.short).toFixed(2)} budget 1.3`);
    const showing = { burst: Infinity, single: Infinity };
    for (let round = 0; round < ROUNDS; round++) {
      showing.single = Math.min(showing.single, await short.hear(1));
      showing.burst = Math.min(showing.burst, await short.hear(BURST));
    }
    console.log(`bench phone-burst-shows ${(showing.burst / showing.single).toFixed(2)} budget 10`);
  } finally {
    await browser.close();
    await Promise.all([app.close(), server.close()]);
  }
}

// The time from the press on a tab or a contact until its page shows the newest message. It is a text, because compiled
// functions use helpers that the browser doesn't have.
const timeOpening = (pressed: string, page: string, newest: string) => `new Promise((done) => {
  const start = performance.now();
  document.querySelector('[aria-label="${pressed}"]').click();
  requestAnimationFrame(function look() {
    const isThere = Array.from(document.querySelectorAll('${page}')).some((each) => each.innerText.includes('${newest}'));
    if (isThere) done(performance.now() - start);
    else requestAnimationFrame(look);
  });
})`;

async function openPhone(count: number, browser: Browser, baseURL: string, server: TestServer) {
  const { control } = server;
  const account = control.createAccount({ time_zone: "Asia/Shanghai" });
  const { userId } = account;
  const being_id = control.addBeing(userId, { name: "Mira" }).id;
  let written = 0;
  let heard = 0;
  const write = (amount: number) => {
    const first = written + 1;
    written += amount;
    const records = Array.from({ length: amount }, (_, place) => ({
      id: control.newId(),
      being_id,
      kind: "text_message",
      version: 1 as const,
      role: (first + place) % 3 ? ("assistant" as const) : ("user" as const),
      text: `Line ${first + place}.`,
      payload_json: "{}",
      created_at: Date.now() - (amount - place) * 10,
    }));
    control.write(userId, { phone_mode_messages: records });
  };
  write(count);

  const page = await browser.newPage({ baseURL, viewport: { width: 390, height: 844 }, reducedMotion: "reduce" });
  await page.addInitScript((environment) => (globalThis.ostrelEnvironment = environment), {
    apiBaseUrl: server.url,
    webSocketUrl: server.wsUrl,
  });
  await signIn(page, server, account);
  await page.goto("/");
  const newest = () => `Line ${written}.`;
  await page.getByText(newest()).waitFor({ timeout: 120_000 });

  const devtools = await page.context().newCDPSession(page);
  // The time that the page's thread really ran, however busy the machine is.
  await devtools.send("Performance.enable", { timeDomain: "threadTicks" });
  const workTime = async () => {
    const { metrics } = await devtools.send("Performance.getMetrics");
    return metrics.find(({ name }) => name === "TaskDuration")!.value;
  };
  const conversation = '[id^="message-viewport"]';

  /** Opens the contacts and the conversation again; gives the time that both take. */
  async function open(): Promise<number> {
    if (await page.locator(conversation).count()) await page.getByRole("button", { name: "Back to contacts" }).click();
    await page.getByRole("tab", { name: "Me" }).click();
    await page.getByText("Long chats").waitFor();
    const contacts = await page.evaluate<number>(timeOpening("Chats", "#root", newest()));
    return contacts + (await page.evaluate<number>(timeOpening("Mira", conversation, newest())));
  }

  /** Gives the working time that new messages in the open conversation cost the page. */
  async function receive(times: number, atOnce = 1): Promise<number> {
    const before = await workTime();
    for (let time = 0; time < times; time++) {
      write(atOnce);
      await page.waitForTimeout(PACE_MS);
    }
    await page.locator(conversation).getByText(newest()).waitFor();
    return (await workTime()) - before;
  }

  /** Lets the being write this many messages; gives the time until the last one is on the screen. */
  async function hear(times: number): Promise<number> {
    let last = "";
    let start = 0;
    for (let time = 0; time < times; time++) {
      await page.waitForTimeout(BURST_PACE_MS);
      last = `Heard ${++heard}.`;
      start = performance.now();
      void control.writeOnPhone(userId, being_id, { bubbles: [last], pace: 0 });
    }
    await page.locator(conversation).getByText(last).waitFor();
    const shownAfter = performance.now() - start;
    await page.waitForTimeout(PACE_MS);
    return shownAfter;
  }
  return { open, receive, hear };
}

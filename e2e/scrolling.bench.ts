import { chromium, type Browser } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";

const ROUNDS = 4;
const OPENINGS = 6;
/** Slows the browser down to about the speed of a mid-range phone. */
const SLOWDOWN = 4;

// As a text, because compiled functions use helpers that the browser doesn't have.
const countFrames = `
  painted = 0;
  requestAnimationFrame(function next() { painted++; requestAnimationFrame(next); });
`;

// From the press until the newest row is seen.
const timeFirstScreen = `new Promise((done) => {
  const start = performance.now();
  document.querySelector('[data-testid="toggle"]').click();
  requestAnimationFrame(function look() {
    const row = document.querySelector('[data-testid="line-9999"]');
    const top = row?.checkVisibility({ opacityProperty: true }) ? row.getBoundingClientRect().top : 0;
    if (top > 0 && top < innerHeight) done(performance.now() - start);
    else requestAnimationFrame(look);
  });
})`;

/** Compares 10,000 uneven messages with the framework's plain list of equal rows: a fling, and the first screen. */
export default async function bench(): Promise<void> {
  const gallery = await serveWebApp("e2e/gallery");
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const firstScreens = { chat: [] as number[], plain: [] as number[] };
    const frameTimes = { chat: Infinity, plain: Infinity };
    let growth = Infinity;
    for (let round = 0; round < ROUNDS; round++) {
      const chat = await fling(browser, `${gallery.url}/viewport/long`);
      const plain = await fling(browser, `${gallery.url}/viewport/long?plain=1`);
      frameTimes.chat = Math.min(frameTimes.chat, chat.frameTime);
      frameTimes.plain = Math.min(frameTimes.plain, plain.frameTime);
      growth = Math.min(growth, chat.growth);
      const url = `${gallery.url}/viewport/long?closed=1`;
      firstScreens.chat.push(...(await timeOpenings(browser, url)));
      firstScreens.plain.push(...(await timeOpenings(browser, `${url}&plain=1`)));
    }
    console.log(`bench fling-frame-time ${(frameTimes.chat / frameTimes.plain).toFixed(2)} budget 1.05`);
    console.log(
      `bench first-screen-of-chat ${(median(firstScreens.chat) / median(firstScreens.plain)).toFixed(2)} budget 1.5`,
    );
    console.log(`bench fling-memory ${growth.toFixed(2)} budget 1.1`);
  } finally {
    await browser.close();
    await gallery.close();
  }
}

/** Each time includes the rest of the frame in which the press fell, so the shortest one would be a matter of luck. */
const median = (times: number[]) => times.sort((one, other) => one - other)[times.length >> 1]!;

/** Openings in a running app: the first one, which also pays for code that is evaluated once, isn't timed. */
async function timeOpenings(browser: Browser, url: string): Promise<number[]> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(url);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
  const toggle = page.getByTestId("toggle");
  await toggle.click();
  const times: number[] = [];
  for (let opening = 0; opening < OPENINGS; opening++) {
    await page.getByTestId("line-9999").waitFor();
    await toggle.click();
    await page.getByTestId("line-9999").waitFor({ state: "detached" });
    times.push(await page.evaluate<number>(timeFirstScreen));
  }
  await page.close();
  return times;
}

async function fling(browser: Browser, url: string): Promise<{ frameTime: number; growth: number }> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  const devtools = await page.context().newCDPSession(page);
  const scroll = (yDistance: number) =>
    devtools.send("Input.synthesizeScrollGesture", {
      x: 195,
      y: 420,
      yDistance,
      speed: 6000,
      gestureSourceType: "mouse",
    });
  const memory = async () => {
    await devtools.send("HeapProfiler.collectGarbage");
    return (await devtools.send("Runtime.getHeapUsage")).usedSize;
  };

  await page.goto(url);
  await page.getByTestId("line-9999").waitFor();
  await scroll(6000);
  const before = await memory();
  await page.evaluate(countFrames);
  const startedAt = performance.now();
  await scroll(24_000);
  const frames = await page.evaluate<number>("painted");
  const frameTime = (performance.now() - startedAt) / frames;
  const growth = (await memory()) / before;
  await page.close();
  return { frameTime, growth };
}

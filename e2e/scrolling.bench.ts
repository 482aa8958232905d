import { chromium, type Browser } from "@playwright/test";
import { findOrInstallBrowser } from "../scripts/browser";
import { serveWebApp } from "../scripts/webApp";

const ROUNDS = 4;

// As text: the browser doesn't know the helpers that the compiler puts into functions.
const countFrames = `
  painted = 0;
  requestAnimationFrame(function next() { painted++; requestAnimationFrame(next); });
`;

/** A fling through 10,000 uneven messages, against the framework's plain list with rows of one height. */
export default async function bench(): Promise<void> {
  const gallery = await serveWebApp("e2e/gallery");
  const browser = await chromium.launch({ executablePath: await findOrInstallBrowser() });
  try {
    const frameTimes = { chat: Infinity, plain: Infinity };
    let growth = Infinity;
    for (let round = 0; round < ROUNDS; round++) {
      const chat = await fling(browser, `${gallery.url}/viewport/long`);
      const plain = await fling(browser, `${gallery.url}/viewport/long?plain=1`);
      frameTimes.chat = Math.min(frameTimes.chat, chat.frameTime);
      frameTimes.plain = Math.min(frameTimes.plain, plain.frameTime);
      growth = Math.min(growth, chat.growth);
    }
    console.log(`bench fling-frame-time ${(frameTimes.chat / frameTimes.plain).toFixed(2)} budget 1.05`);
    console.log(`bench fling-memory ${growth.toFixed(2)} budget 1.1`);
  } finally {
    await browser.close();
    await gallery.close();
  }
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

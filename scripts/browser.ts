import { spawnSync } from "node:child_process";
import { delimiter, join } from "node:path";
import { chromium, type Browser, type BrowserContextOptions, type Page } from "@playwright/test";
import { run } from "./run";

const NAMES = ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome"];
const SETTING = "OSTREL_CHROMIUM";

/** Tries the browser out: one that was only downloaded may lack the system's libraries. */
const starts = (path: string) => spawnSync(path, ["--version"], { stdio: "ignore" }).status === 0;

/** The Chromium named in the setting, on PATH or downloaded by Playwright. */
export function findBrowser(): string | undefined {
  const setting = process.env[SETTING];
  if (setting) return setting;
  const folders = (process.env.PATH ?? "").split(delimiter);
  const onPath = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...onPath, chromium.executablePath()].find(starts);
}

export async function findOrInstallBrowser(): Promise<string> {
  const found = findBrowser();
  if (found) return found;

  console.log("No Chromium found, installing one …");
  await run("playwright", ["install", "--no-shell", "chromium"]);
  const downloaded = findBrowser();
  if (downloaded) return downloaded;

  if (process.getuid?.() === 0) {
    await run("apt-get", ["update"]);
    await run("apt-get", ["install", "--yes", "--no-install-recommends", "chromium"], {
      DEBIAN_FRONTEND: "noninteractive",
    });
    const packaged = findBrowser();
    if (packaged) return packaged;
  }
  throw new Error(
    `The browser tests need Chromium, and none could be installed. Install it (on Debian: apt-get install chromium) ` +
      `or name the program in ${SETTING}.`,
  );
}

/** Prints the page's errors in the terminal. The time limit is high, since a machine may be ten times slower. */
export async function openPage(browser: Browser, options: BrowserContextOptions): Promise<Page> {
  const page = await browser.newPage({ reducedMotion: "reduce", ...options });
  page.setDefaultTimeout(180_000);
  page.on("pageerror", (error) => console.error(`${page.url()}: ${error.message}`));
  return page;
}

import { expect, test as base, type BrowserContext, type Page, type TestInfo } from "@playwright/test";
import { startServer, type TestServer } from "../server";
import { drawLandscape } from "../server/pictures";

export { expect } from "@playwright/test";

/**
 * Console messages about trouble that a test causes on purpose, such as a cut connection or a refused answer. The app's
 * own messages begin with the name of their part. A replaced storage is never caused on purpose: it means that data was
 * lost.
 */
const ORDERED_TROUBLE =
  /^(\[(?!database\] replaced|storage)[\w ]+\] |login_failed )|Failed to load resource|WebSocket connection to|net::ERR_/;

/** Fails the test if the console shows an error or a warning, even if the page looks right. */
async function withoutComplaints(context: BrowserContext, run: () => Promise<void>, allowed?: RegExp): Promise<void> {
  const complaints: string[] = [];
  context.on("console", (message) => {
    const isComplaint = message.type() === "error" || message.type() === "warning";
    if (isComplaint && !ORDERED_TROUBLE.test(message.text()) && !allowed?.test(message.text())) {
      complaints.push(`${message.type()}: ${message.text()}`);
    }
  });
  context.on("weberror", (failure) => complaints.push(String(failure.error())));
  await run();
  expect(complaints).toEqual([]);
}

/** The console messages that a test causes on purpose, besides the usual ones. */
type Complaints = { allowedComplaint: RegExp | undefined };

/** Test ids of things that may have disappeared before a test looks for them. */
const PASSING = ["message-banner", "error-toast", "load-failure"] as const;
type Passing = (typeof PASSING)[number];

const notes = new WeakMap<BrowserContext, { page: Page; mark: string; text: string }[]>();

/** The texts of all such things that a page has ever shown, also before a reload. */
export const everShown = (page: Page, mark: Passing): string[] =>
  notes.get(page.context())!.flatMap((note) => (note.page === page && note.mark === mark ? [note.text] : []));

async function notePassing(context: BrowserContext): Promise<void> {
  const seen: { page: Page; mark: string; text: string }[] = [];
  notes.set(context, seen);
  await context.exposeBinding("notePassing", ({ page }, mark: string, text: string) => seen.push({ page, mark, text }));
  await context.addInitScript((marks) => {
    const known = new WeakSet<Element>();
    const look = () => {
      for (const element of document.querySelectorAll(marks.map((mark) => `[data-testid="${mark}"]`).join())) {
        // Leaves out icons, which are letters of a symbol font.
        const text = element.textContent.replace(/\p{Co}/gu, "");
        if (known.has(element) || !text) continue;
        known.add(element);
        window.notePassing(element.getAttribute("data-testid")!, text);
      }
    };
    new MutationObserver(look).observe(document, { childList: true, subtree: true });
  }, PASSING);
}

declare global {
  interface Window {
    notePassing(mark: string, text: string): void;
  }
}

/** For tests that show the user a failure on purpose. All other tests fail when the app shows one. */
export const ordersTrouble = () => void base.info().annotations.push({ type: "trouble" });

async function watched(context: BrowserContext, run: () => Promise<void>, { annotations }: TestInfo, allowed?: RegExp) {
  await notePassing(context);
  await withoutComplaints(context, run, allowed);
  const failures = notes.get(context)!.filter(({ mark }) => mark !== "message-banner");
  if (!annotations.some(({ type }) => type === "trouble")) expect(failures.map(({ text }) => text)).toEqual([]);
}

/** A visible button: the pages behind the open one have buttons, too. */
export const button = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true });

/** A text within the open conversation; the contacts behind it show the latest one too. */
export const said = (page: Page, text: string | RegExp) => page.locator('[id^="message-viewport"]').getByText(text);

/** The app opens with the phone; the long chats lie behind its page "Me". */
export async function goToChats(page: Page): Promise<void> {
  await page.getByRole("tab", { name: "Me" }).click();
  await button(page, "Long chats").click();
}

/** A file for a chooser. */
export const picture = (name: string, red: number) => ({
  name,
  mimeType: "image/png",
  buffer: drawLandscape(120, 80, [
    [red, 40, 90],
    [90, 160, 220],
    [255, 255, 255],
    [10, 20, 40],
  ]),
});

/** Opens an address within the running app. */
export const goTo = (page: Page, address: string) =>
  page.evaluate((path) => {
    history.pushState(null, "", path);
    dispatchEvent(new PopStateEvent("popstate", { state: null }));
  }, address);

/**
 * The server does the work, but the app gets no answer. When the server itself breaks the connection, browsers repeat
 * the call and hide the loss.
 */
export const loseAnswer = (page: Page, call: string) =>
  page.route(
    `**/${call}`,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );

/** Holds back the next call of this name; gives a function that lets it through. */
export async function holdUp(page: Page, call: string): Promise<() => void> {
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => (release = resolve));
  await page.route(`**/${call}`, (route) => isReleased.then(() => route.continue()), { times: 1 });
  return release;
}

/** Makes the app use this server. If called again, the latest address counts. */
export const talkTo = (context: BrowserContext, { url, wsUrl }: Pick<TestServer, "url" | "wsUrl">) =>
  context.addInitScript(
    (environment) => {
      globalThis.ostrelEnvironment = environment;
    },
    { apiBaseUrl: url, webSocketUrl: wsUrl },
  );

/**
 * `page` shows the app, which talks to the test's own `server`; `otherPage` shows it on somebody else's device. Dark
 * screens: `test.use({ colorScheme: "dark" })`.
 */
export const test = base.extend<Complaints & { otherPage: Page; server: TestServer }>({
  allowedComplaint: [undefined, { option: true }],
  server: async ({}, provide) => {
    const server = await startServer({ port: 0 });
    await provide(server);
    await server.close();
  },
  baseURL: async ({}, provide) => provide(process.env.OSTREL_WEB_URL),
  context: async ({ context, server, allowedComplaint }, provide, info) => {
    await talkTo(context, server);
    await watched(context, () => provide(context), info, allowedComplaint);
  },
  otherPage: async ({ browser, server }, provide, info) => {
    const context = await browser.newContext();
    await talkTo(context, server);
    await watched(context, async () => provide(await context.newPage()), info);
    await context.close();
  },
});

/** Pieces of the app that need no account, each alone on a page of the gallery. */
export const galleryTest = base.extend<Complaints>({
  allowedComplaint: [undefined, { option: true }],
  baseURL: async ({}, provide) => provide(process.env.OSTREL_GALLERY_URL),
  context: ({ context, allowedComplaint }, provide) =>
    withoutComplaints(context, () => provide(context), allowedComplaint),
});

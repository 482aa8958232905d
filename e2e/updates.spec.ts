import type { Page } from "@playwright/test";
import { button, expect, test } from "./fixtures";
import { signIn } from "./openChat";

declare global {
  var publish: (isOut?: boolean) => void;
}

const HOST = "assets.updates.test";
const asset = (letter: string) => {
  const digest = letter.repeat(43);
  return { hash: digest, url: `https://${HOST}/${digest}?project=a1` };
};
const MANIFEST = {
  id: "second",
  launchAsset: asset("A"),
  assets: [asset("B"), asset("A")],
  extra: { ostrel: { otaVersion: 2 } },
};

/**
 * A simulated update service. It waits for the test at every step, and keeps an installed update over a restart.
 * Without `isPublished`, it has no update until `publish` is called.
 */
async function serveUpdate(page: Page, server: { url: string; wsUrl: string }, isPublished = true) {
  await page.addInitScript(
    ({ manifest, environment, isPublished }) => {
      globalThis.publish = (isOut = true) => (isPublished = isOut);
      const isInstalled = sessionStorage.getItem("installed") === manifest.id;
      let progress: NonNullable<ReturnType<NonNullable<NonNullable<typeof ostrelUpdates>["progress"]>>> = {
        pending: undefined,
        isDownloading: false,
        progress: 0,
      };
      const listeners = new Set<() => void>();
      const report = (change: Partial<typeof progress>) => {
        progress = { ...progress, ...change };
        listeners.forEach((listener) => listener());
      };
      globalThis.ostrelEnvironment = environment;
      globalThis.ostrelUpdates = {
        isEnabled: true,
        isEmbeddedLaunch: !isInstalled,
        manifest: isInstalled ? manifest : {},
        progress: () => progress,
        subscribe(listener) {
          listeners.add(listener);
          return () => listeners.delete(listener);
        },
        check: async () => (isPublished ? { kind: "new", manifest } : undefined),
        async fetch() {
          report({ isDownloading: true, downloadedBytes: 1_048_576, totalBytes: 4_194_304 });
          const answer = await fetch(manifest.launchAsset.url).finally(() => report({ isDownloading: false }));
          if (!answer.ok) throw new Error("The download broke off");
          return { kind: "new", manifest };
        },
        async reload() {
          sessionStorage.setItem("installed", manifest.id);
          location.reload();
        },
      };
    },
    {
      manifest: MANIFEST,
      isPublished,
      environment: { apiBaseUrl: server.url, webSocketUrl: server.wsUrl, updateAssetHosts: [HOST] },
    },
  );
}

test("a newer version is weighed, agreed to, loaded and started, and each failure can be tried again", async ({
  page,
  server,
}) => {
  let status = 503;
  let release = () => undefined as void;
  await page.route(`https://${HOST}/**`, async (route) => {
    if (route.request().method() === "GET") await new Promise<void>((resolve) => (release = resolve));
    const headers = { "Access-Control-Allow-Origin": "*", "Content-Length": "2000001" };
    await route.fulfill({ status, headers });
  });
  await serveUpdate(page, server);
  await page.goto("/");

  await expect(page.getByText("The download size couldn't be worked out")).toBeVisible();
  status = 200;
  await button(page, "Try again").click();
  await expect(page.getByText(/4\.01 MB/)).toBeVisible();
  await button(page, "Download and continue").click();

  await expect(page.getByText("1.00 MiB / 4.00 MiB")).toBeVisible();
  await expect(page.getByRole("progressbar")).toHaveAttribute("aria-valuenow", "25");
  status = 500;
  release();
  await button(page, "Try again").click();
  await expect(page.getByText("1.00 MiB / 4.00 MiB")).toBeVisible();
  status = 200;
  release();

  await expect(button(page, "Sign up")).toBeVisible();
});

/** The user leaves the app, and returns when there is a new version. */
const publishWhileAway = (page: Page) =>
  page.evaluate(() => {
    publish();
    for (const state of ["hidden", "visible"]) {
      Object.defineProperty(document, "visibilityState", { value: state, configurable: true });
      document.dispatchEvent(new Event("visibilitychange"));
    }
  });

test("a version that came out meanwhile covers the app when the user returns to it", async ({ page, server }) => {
  const headers = { "Access-Control-Allow-Origin": "*", "Content-Length": "2000001" };
  await page.route(`https://${HOST}/**`, (route) =>
    // The download never ends.
    route.request().method() === "HEAD" ? route.fulfill({ headers }) : undefined,
  );
  await serveUpdate(page, server, false);
  await page.goto("/");
  await expect(button(page, "Sign up")).toBeVisible();
  await publishWhileAway(page);
  await button(page, "Download and continue").click();
  await expect(button(page, "Sign up")).toBeHidden();
  // The progress bar has its colours and its width in a window of its own, too.
  const bar = page.getByRole("progressbar");
  await expect(bar).not.toHaveCSS("background-color", "rgba(0, 0, 0, 0)");
  expect((await bar.boundingBox())?.width).toBe(280);
});

test("a version that was withdrawn meanwhile leaves the user where they were", async ({ page, server }) => {
  const headers = { "Access-Control-Allow-Origin": "*", "Content-Length": "2000001" };
  await page.route(`https://${HOST}/**`, (route) => route.fulfill({ headers }));
  await signIn(page, server, server.control.createAccount());
  await serveUpdate(page, server, false);
  await page.goto("/");
  await page.getByRole("tab", { name: "Me" }).click();
  await button(page, "Settings").click();
  await button(page, "Account & security").click();
  const title = page.getByRole("heading", { name: "Account & security" });
  await publishWhileAway(page);
  await expect(button(page, "Download and continue")).toBeVisible();
  // The update's window replaces the pages.
  await expect(page.getByText("Account & security")).toHaveCount(0);
  await page.evaluate(() => publish(false));
  await button(page, "Download and continue").click();
  await expect(title).toBeVisible();
  await button(page, "Back").last().click();
  await button(page, "Back").last().click();
  await expect(page.getByRole("tab", { name: "Me" })).toBeVisible();
});

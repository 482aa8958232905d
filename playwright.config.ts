import { defineConfig } from "@playwright/test";
import { findBrowser } from "./scripts/browser";

// The workers read this file again: they needn't search a second time.
process.env.OSTREL_CHROMIUM ??= findBrowser();

export default defineConfig({
  testDir: "e2e",
  testMatch: "**/*.spec.ts",
  globalSetup: "./e2e/serveApp.ts",
  fullyParallel: true,
  workers: "50%",
  // Only what never comes fails: a machine may be ten times slower than this one.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  forbidOnly: true,
  reporter: "line",
  use: {
    viewport: { width: 390, height: 844 },
    contextOptions: { reducedMotion: "reduce" },
    launchOptions: { executablePath: process.env.OSTREL_CHROMIUM },
    trace: "retain-on-failure",
  },
});

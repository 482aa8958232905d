import { mkdtempSync } from "node:fs";
import { readdir, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join, relative } from "node:path";
import { findOrInstallBrowser } from "./browser";
import { run, TRIAL_BUILD } from "./run";

type Result = { passed: number; failed: number; problems: string };

interface JestReport {
  numPassedTests: number;
  numFailedTests: number;
  numRuntimeErrorTestSuites: number;
  testResults: { name: string; status: string; message: string }[];
}
type PlaywrightReport = { stats: { expected: number; unexpected: number } };

const folder = mkdtempSync(join(tmpdir(), "ostrel-test-"));

/** Undefined when the runner broke off before it could write one. */
async function readReport<Report>(path: string): Promise<Report | undefined> {
  const text = await readFile(path, "utf8").catch(() => undefined);
  return text ? (JSON.parse(text) as Report) : undefined;
}

/** A check without tests, or a runner that broke off, counts as one failure: the last line must never hide it. */
const failure = (problems: string): Result => ({ passed: 0, failed: 1, problems });

async function check(command: string, args: string[], environment?: Record<string, string>): Promise<Result> {
  const { ok, output } = await run(command, args, environment);
  return ok ? { passed: 0, failed: 0, problems: "" } : failure(output);
}

const SCRIPT = join(folder, "script");

/** Builds the app twice: compiled for the phone's engine, as released, and as a script for the phone of stand-ins. */
async function androidBundle(): Promise<Result> {
  const build = (target: string, ...options: string[]) =>
    check("expo", ["export", "--platform", "android", "--output-dir", target, ...options], TRIAL_BUILD);
  const released = await build(join(folder, "android"));
  return released.failed ? released : build(SCRIPT, "--no-bytecode", "--no-minify");
}

/** The phone of stand-ins starts the bundle and uses the app. */
async function androidStart(): Promise<Result> {
  const scripts = join(SCRIPT, "_expo/static/js/android");
  const [bundle = ""] = await readdir(scripts);
  return check("tsx", ["e2e/device/tryBundle.ts", join(scripts, bundle)]);
}

async function nodeTests(): Promise<Result> {
  const path = join(folder, "jest.json");
  const { ok, output } = await run("jest", ["--json", `--outputFile=${path}`]);
  const report = await readReport<JestReport>(path);
  if (!report) return failure(output);
  const failed = report.numFailedTests + report.numRuntimeErrorTestSuites;
  const messages = report.testResults
    .filter(({ status }) => status === "failed")
    .map(({ name, message }) => `${relative(".", name)}\n${message}`);
  const problems = messages.join("\n") || (ok ? "" : output);
  return { passed: report.numPassedTests, failed: ok ? failed : Math.max(1, failed), problems };
}

async function browserTests(): Promise<Result> {
  const path = join(folder, "playwright.json");
  const { ok, output } = await run("playwright", ["test", "--reporter=line,json"], {
    OSTREL_CHROMIUM: await findOrInstallBrowser(),
    PLAYWRIGHT_JSON_OUTPUT_FILE: path,
  });
  const report = await readReport<PlaywrightReport>(path);
  if (!report) return failure(output);
  const { expected, unexpected } = report.stats;
  return { passed: expected, failed: ok ? 0 : Math.max(1, unexpected), problems: ok ? "" : output };
}

async function report(name: string, job: Promise<Result>): Promise<Result> {
  const start = performance.now();
  const result = await job.catch((error: unknown) => failure(error instanceof Error ? error.message : String(error)));
  const seconds = Math.round((performance.now() - start) / 1000);
  if (result.failed) console.log(`\n✗ ${name} (${seconds} s)\n${result.problems}\n`);
  else console.log(`✓ ${name}${result.passed ? `: ${result.passed} tests` : ""} (${seconds} s)`);
  return result;
}

async function main(): Promise<void> {
  const withAndroid = process.argv.includes("--android");
  const results = await Promise.all([
    report("Types", check("npm", ["run", "--silent", "typecheck"])),
    report("Lint and format", check("npm", ["run", "--silent", "lint"])),
    report("Node tests", nodeTests()),
    ...(withAndroid ? [report("Android bundle", androidBundle())] : []),
  ]);
  // Not beside the others: these tests have the time limits of real users, too short while the machine compiles.
  results.push(await report("Browser tests", browserTests()));
  if (withAndroid) results.push(await report("Android start", androidStart()));
  await rm(folder, { recursive: true, force: true });

  const total = (key: "passed" | "failed") => results.reduce((sum, result) => sum + result[key], 0);
  console.log(`${total("passed")} passed, ${total("failed")} failed`);
  process.exitCode = total("failed") ? 1 : 0;
}

void main();

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/**
 * What a device keeps when the app is killed. It lies on the global object, and each test file has its own: a test can
 * load the app's modules again, as after a restart, and finds the same storage.
 */
interface TestDevice {
  keyValues: Map<string, string>;
  secrets: Map<string, string>;
  folder: string;
}

const holder = globalThis as { ostrelTestDevice?: TestDevice };

function newDevice(): TestDevice {
  const folder = mkdtempSync(join(process.env.OSTREL_TEST_DEVICES ?? tmpdir(), "ostrel-device-"));
  // For scripts outside the tests: the folders of all tests are deleted together at the end of the run.
  process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
  return { keyValues: new Map(), secrets: new Map(), folder };
}

export const testDevice = (holder.ostrelTestDevice ??= newDevice());

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/**
 * What a device keeps when the app is killed. It hangs on the global object, of which each test file has its own: a
 * test can load the app's modules anew, as a restart does, and finds the storage as it was.
 */
interface TestDevice {
  keyValues: Map<string, string>;
  secrets: Map<string, string>;
  folder: string;
}

const holder = globalThis as { ostrelTestDevice?: TestDevice };

function newDevice(): TestDevice {
  const folder = mkdtempSync(join(process.env.OSTREL_TEST_DEVICES ?? tmpdir(), "ostrel-device-"));
  // Outside the tests, whose folder goes with the whole run.
  process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
  return { keyValues: new Map(), secrets: new Map(), folder };
}

export const testDevice = (holder.ostrelTestDevice ??= newDevice());

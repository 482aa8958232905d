import { keyValue } from "@/platform/keyValue";

const RETIRED_KEYS = ["skin-workspace:", "skin-compiled:", "skin-exports:"];

let cleared: Promise<void> | null = null;

/** Removes what earlier versions of the skin workspace kept; once per process, again after a failure. */
export function clearRetiredSkinStorage(): Promise<void> {
  cleared ??= removeRetiredKeys().catch((failure) => {
    cleared = null;
    throw failure;
  });
  return cleared;
}

async function removeRetiredKeys(): Promise<void> {
  const keys = await keyValue.keys();
  const retired = keys.filter((key) => RETIRED_KEYS.some((prefix) => key.startsWith(prefix)));
  await Promise.all(retired.map((key) => keyValue.remove(key)));
}

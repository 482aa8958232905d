import { obeyFaults } from "./faults";
import type { KeyValueStorage } from "./keyValue.types";
import { testDevice } from "./testDevice.node";

const { secrets: values } = testDevice;

/** Refuses the same keys as the phone, so that tests notice an invalid key. */
function checked(key: string): string {
  if (!/^[\w.-]+$/.test(key)) throw new Error(`Invalid secure storage key: ${key}`);
  return key;
}

export const secureStorage: KeyValueStorage = obeyFaults("secureStorage", {
  get: async (key: string) => values.get(checked(key)) ?? null,
  set: async (key: string, value: string) => void values.set(checked(key), value),
  remove: async (key: string) => void values.delete(checked(key)),
});

import { obeyFaults } from "./faults";
import type { ListedKeyValueStorage } from "./keyValue.types";
import { testDevice } from "./testDevice.node";

const { keyValues: values } = testDevice;

export const keyValue: ListedKeyValueStorage = obeyFaults("keyValue", {
  get: async (key: string) => values.get(key) ?? null,
  set: async (key: string, value: string) => void values.set(key, value),
  remove: async (key: string) => void values.delete(key),
  keys: async () => [...values.keys()],
});

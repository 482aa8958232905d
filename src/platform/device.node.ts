import type { Device, DeviceLocale } from "./device.types";

let locales: DeviceLocale[] = [{ languageCode: "en", languageTag: "en-US", regionCode: "US" }];
const listeners = new Set<() => void>();

/** Tests import this file by its own name, "@/platform/device.node", to change the device's languages. */
export const device: Device & { setLocales(next: DeviceLocale[]): void } = {
  appVersion: "1.0.0",
  buildNumber: "1",
  osVersion: "15",
  deviceModel: "Test device",
  platform: "android",
  locales: () => locales,
  subscribeLocales(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  // eslint-disable-next-line no-restricted-properties -- Tests don't run on a phone.
  timeZone: () => new Intl.DateTimeFormat().resolvedOptions().timeZone,
  uses24HourClock: () => null,
  buildConfig: { ostrel: { otaVersion: 1, clientEdition: "international" } },
  setLocales(next) {
    locales = next;
    [...listeners].forEach((listener) => listener());
  },
};

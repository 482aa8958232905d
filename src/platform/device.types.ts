export type DeviceLocale = { languageCode: string | null; languageTag: string; regionCode: string | null };

export interface Device {
  appVersion: string | null;
  buildNumber: string | null;
  osVersion: string | null;
  deviceModel: string | null;
  platform: string;
  /** In the user's order of preference. */
  locales(): DeviceLocale[];
  subscribeLocales(listener: () => void): () => void;
  /** IANA name, empty when the device tells none. */
  timeZone(): string;
  /** As the user has set it; null when the device doesn't tell. */
  uses24HourClock(): boolean | null;
  /** The `extra` member of the build's app configuration. */
  buildConfig: Record<string, unknown>;
}

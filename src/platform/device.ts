import * as Application from "expo-application";
import Constants from "expo-constants";
import * as Device from "expo-device";
import * as Localization from "expo-localization";
import { addLocaleListener } from "expo-localization/build/ExpoLocalization";
import { Platform } from "react-native";
import type { Device as DeviceInformation } from "./device.types";

export type * from "./device.types";

export const device: DeviceInformation = {
  // A browser has no installed package to ask.
  appVersion: Application.nativeApplicationVersion ?? Constants.expoConfig?.version ?? null,
  buildNumber: Application.nativeBuildVersion,
  osVersion: Device.osVersion,
  deviceModel: Device.modelName,
  platform: Platform.OS,
  locales: () => Localization.getLocales(),
  subscribeLocales(listener) {
    const subscription = addLocaleListener(listener);
    return () => subscription.remove();
  },
  timeZone: () => Localization.getCalendars()[0].timeZone ?? "",
  uses24HourClock: () => Localization.getCalendars()[0].uses24hourClock,
  buildConfig: Constants.expoConfig?.extra ?? {},
};

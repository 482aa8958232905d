import * as SplashScreen from "expo-splash-screen";

/** The system's own splash screen. */
export const splash = {
  hold: async (): Promise<void> => void (await SplashScreen.preventAutoHideAsync()),
  hide: (): Promise<void> => SplashScreen.hideAsync(),
};

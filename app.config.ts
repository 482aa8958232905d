import type { ExpoConfig } from "expo/config";

// The gallery and other tools for looking at the app have route roots of their own, so that nothing of them ships.
const routes = process.env.OSTREL_ROUTES ?? "src/routes";

const clientEdition = process.env.OSTREL_CLIENT_EDITION ?? "international";
const webHost = process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN && new URL(process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN).host;

if (process.env.NODE_ENV === "production") {
  const needed = [
    // Without its address the app would look for a development server, unencrypted, and hand it the access token.
    "EXPO_PUBLIC_OSTREL_API_URL",
    "EXPO_PUBLIC_OSTREL_WS_URL",
    // Where a version that is too old sends its user for the new one.
    "EXPO_PUBLIC_OSTREL_WEB_ORIGIN",
    ...(clientEdition === "cn" ? ["EXPO_PUBLIC_OSTREL_WEB_ORIGIN_CN"] : []),
  ];
  for (const setting of needed) {
    if (!process.env[setting]) throw new Error(`A release build needs ${setting}`);
  }
}

const config: ExpoConfig = {
  name: "Ostrel",
  slug: "ostrel",
  scheme: "ostrel",
  version: "1.0.0",
  orientation: "portrait",
  userInterfaceStyle: "automatic",
  icon: "assets/icon.png",
  platforms: ["android", "web"],
  runtimeVersion: { policy: "appVersion" },
  updates: { enabled: Boolean(process.env.OSTREL_UPDATES_URL), url: process.env.OSTREL_UPDATES_URL },
  android: {
    package: "app.ostrel.companion",
    softwareKeyboardLayoutMode: "resize",
    adaptiveIcon: {
      foregroundImage: "assets/icon-foreground.png",
      monochromeImage: "assets/icon-monochrome.png",
      backgroundColor: "#C64E39",
    },
    // Links to the app on the product's web pages.
    intentFilters: webHost
      ? [
          {
            action: "VIEW",
            autoVerify: true,
            category: ["BROWSABLE", "DEFAULT"],
            data: [
              { scheme: "https", host: webHost, path: "/app" },
              { scheme: "https", host: webHost, pathPrefix: "/app/" },
            ],
          },
        ]
      : [],
  },
  web: { bundler: "metro", output: "single", favicon: "assets/favicon.png" },
  plugins: [
    // In one piece, as on the phone: apart, each page is blank for a moment when it first opens.
    ["expo-router", { root: routes, asyncRoutes: false }],
    "expo-secure-store",
    "expo-sqlite",
    "expo-font",
    "expo-localization",
    "expo-asset",
    [
      "expo-splash-screen",
      {
        image: "assets/splash.png",
        imageWidth: 72,
        backgroundColor: "#FAF7F5",
        dark: { image: "assets/splash-dark.png", backgroundColor: "#151516" },
      },
    ],
    "expo-audio",
    "expo-image-picker",
    "expo-sharing",
    "expo-web-browser",
    // With the system's own contrast, Android ignores the colours that the app gives the buttons.
    ["expo-navigation-bar", { enforceContrast: false }],
  ],
  extra: {
    ostrel: {
      otaVersion: Number(process.env.OSTREL_OTA_VERSION ?? 1),
      clientEdition,
      commitId: process.env.OSTREL_COMMIT_ID ?? "",
      commitTime: process.env.OSTREL_COMMIT_TIME ?? "",
      bundleBuiltAt: new Date().toISOString(),
    },
  },
};

export default config;

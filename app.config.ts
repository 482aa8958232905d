import type { ExpoConfig } from "expo/config";

// The gallery and other tools for looking at the app have route roots of their own, so that nothing of them ships.
const routes = process.env.OSTREL_ROUTES ?? "src/routes";

const clientEdition = process.env.OSTREL_CLIENT_EDITION ?? "international";
const webHost =
  process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN && new URL(process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN).hostname;

if (process.env.NODE_ENV === "production") {
  const needed = [
    // Without its address the app would look for a development server, unencrypted, and hand it the access token.
    "EXPO_PUBLIC_OSTREL_API_URL",
    "EXPO_PUBLIC_OSTREL_WS_URL",
    // Where a version that is too old sends its user for the new one.
    "EXPO_PUBLIC_OSTREL_WEB_ORIGIN",
    ...(clientEdition === "cn" ? ["EXPO_PUBLIC_OSTREL_WEB_ORIGIN_CN"] : []),
  ];
  if (process.env.OSTREL_UPDATES_URL)
    needed.push("OSTREL_UPDATES_CERTIFICATE", "EXPO_PUBLIC_OSTREL_UPDATE_ASSET_HOSTS");
  for (const setting of needed) {
    if (!process.env[setting]) throw new Error(`A release build needs ${setting}`);
  }
}

const version = "1.0.8";
const [major, minor, patch] = version.split(".").map(Number) as [number, number, number];

const config: ExpoConfig = {
  name: "Ostrel",
  slug: "ostrel",
  scheme: "ostrel",
  version,
  orientation: "portrait",
  userInterfaceStyle: "automatic",
  icon: "assets/icon.png",
  platforms: ["android", "web"],
  runtimeVersion: { policy: "appVersion" },
  updates: {
    enabled: Boolean(process.env.OSTREL_UPDATES_URL),
    url: process.env.OSTREL_UPDATES_URL,
    // The app asks by itself, with a screen of its own.
    checkAutomatically: "NEVER",
    // Only headers that the build names can be changed later, as for testers.
    requestHeaders: {
      "expo-channel-name": process.env.OSTREL_UPDATES_CHANNEL ?? "production",
      "ostrel-ota-version": "",
    },
    // Downloaded code runs only when the holder of this certificate has signed it.
    codeSigningCertificate: process.env.OSTREL_UPDATES_CERTIFICATE,
    codeSigningMetadata: process.env.OSTREL_UPDATES_CERTIFICATE ? { keyid: "main", alg: "rsa-v1_5-sha256" } : undefined,
  },
  android: {
    package: "app.ostrel.companion",
    // A store takes only higher ones.
    versionCode: major * 10_000 + minor * 100 + patch,
    softwareKeyboardLayoutMode: "resize",
    adaptiveIcon: {
      foregroundImage: "assets/icon-foreground.png",
      monochromeImage: "assets/icon-monochrome.png",
      backgroundColor: "#C64E39",
    },
    // The system's picker hands out the photos that the user chooses: nothing needs to see the rest, nor to draw over
    // other apps. Libraries and the project's template ask for both all the same.
    blockedPermissions: [
      "android.permission.READ_MEDIA_AUDIO",
      "android.permission.READ_MEDIA_IMAGES",
      "android.permission.READ_MEDIA_VIDEO",
      "android.permission.READ_MEDIA_VISUAL_USER_SELECTED",
      "android.permission.SYSTEM_ALERT_WINDOW",
    ],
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
    // Both languages of the app are read from the left, also on phones that speak Arabic or Hebrew.
    ["expo-localization", { supportsRTL: false }],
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
    // Only for recording, and only while the app is in front.
    ["expo-audio", { enableBackgroundPlayback: false }],
    "expo-image-picker",
    "expo-sharing",
    "./plugins/fontScale",
    "./plugins/gradleMemory",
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

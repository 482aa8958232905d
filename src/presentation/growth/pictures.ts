import { Asset } from "expo-asset";

/** A picture that comes with the app, as the platform names it. */
export type PackagedPicture = number;

type Table<Entry> = Readonly<Record<string, Entry | undefined>>;

const backgrounds: Table<PackagedPicture> = {
  "theme-dawn": require("../../../assets/growth/v1/theme-dawn.webp"),
  "bg-fold": require("../../../assets/growth/v1/bg-fold.webp"),
  "bg-moon": require("../../../assets/growth/v1/bg-moon.webp"),
};

const frames: Table<{ circle: PackagedPicture; rounded: PackagedPicture }> = {
  "frame-thread": {
    circle: require("../../../assets/growth/v1/frame-thread-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-thread-rounded.png"),
  },
  "frame-halo": {
    circle: require("../../../assets/growth/v1/frame-halo-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-halo-rounded.png"),
  },
};

const stamps: Table<PackagedPicture> = {
  "bubble-note": require("../../../assets/growth/v1/bubble-note.png"),
  "bubble-moon": require("../../../assets/growth/v1/bubble-moon.png"),
};

/** A theme's bubble borrows the stamp that fits it best. */
const themeStamps: Table<string> = {
  "theme-dawn:bubble": "bubble-note",
  "theme-window:bubble": "bubble-note",
  "theme-garden:bubble": "bubble-green",
  "theme-rain:bubble": "bubble-cloud",
  "theme-orbit:bubble": "bubble-moon",
  "theme-keepsake:bubble": "bubble-bookmark",
};

/** A theme and its background part have the same picture. */
export const growthBackground = (key = "") => backgrounds[key.replace(/:background$/, "")];

export const growthFrame = (key = "", circle = false) => frames[key]?.[circle ? "circle" : "rounded"];

export const growthBubbleStamp = (key = "") => stamps[themeStamps[key] ?? key];

/** The picture with its size in pixels, known without loading it. */
export function growthImageSize(picture: PackagedPicture): { uri: string; width: number; height: number } {
  const { uri, width, height } = Asset.fromModule(picture);
  return { uri, width: width ?? 0, height: height ?? 0 };
}

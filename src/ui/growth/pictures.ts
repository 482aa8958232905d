import { Asset } from "expo-asset";

/** A picture that comes with the app, as the platform names it. */
export type PackagedPicture = number;

type Table<Entry> = Readonly<Record<string, Entry | undefined>>;

const backgrounds: Table<PackagedPicture> = {
  "theme-dawn": require("../../../assets/growth/v1/theme-dawn.webp"),
  "theme-window": require("../../../assets/growth/v1/theme-window.webp"),
  "theme-garden": require("../../../assets/growth/v1/theme-garden.webp"),
  "theme-rain": require("../../../assets/growth/v1/theme-rain.webp"),
  "theme-orbit": require("../../../assets/growth/v1/theme-orbit.webp"),
  "theme-keepsake": require("../../../assets/growth/v1/theme-keepsake.webp"),
  "bg-horizon": require("../../../assets/growth/v1/bg-horizon.webp"),
  "bg-shade": require("../../../assets/growth/v1/bg-shade.webp"),
  "bg-rose": require("../../../assets/growth/v1/bg-rose.webp"),
  "bg-mist": require("../../../assets/growth/v1/bg-mist.webp"),
  "bg-grid": require("../../../assets/growth/v1/bg-grid.webp"),
  "bg-letter": require("../../../assets/growth/v1/bg-letter.webp"),
  "bg-dawn": require("../../../assets/growth/v1/bg-dawn.webp"),
  "bg-noon": require("../../../assets/growth/v1/bg-noon.webp"),
  "bg-night": require("../../../assets/growth/v1/bg-night.webp"),
  "bg-tide": require("../../../assets/growth/v1/bg-tide.webp"),
  "bg-fold": require("../../../assets/growth/v1/bg-fold.webp"),
  "bg-linen": require("../../../assets/growth/v1/bg-linen.webp"),
  "bg-moon": require("../../../assets/growth/v1/bg-moon.webp"),
};

const frames: Table<{ circle: PackagedPicture; rounded: PackagedPicture }> = {
  "frame-thread": {
    circle: require("../../../assets/growth/v1/frame-thread-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-thread-rounded.png"),
  },
  "frame-rain": {
    circle: require("../../../assets/growth/v1/frame-rain-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-rain-rounded.png"),
  },
  "frame-paper": {
    circle: require("../../../assets/growth/v1/frame-paper-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-paper-rounded.png"),
  },
  "frame-orbit": {
    circle: require("../../../assets/growth/v1/frame-orbit-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-orbit-rounded.png"),
  },
  "frame-book": {
    circle: require("../../../assets/growth/v1/frame-book-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-book-rounded.png"),
  },
  "frame-halo": {
    circle: require("../../../assets/growth/v1/frame-halo-circle.png"),
    rounded: require("../../../assets/growth/v1/frame-halo-rounded.png"),
  },
};

const stamps: Table<PackagedPicture> = {
  "bubble-note": require("../../../assets/growth/v1/bubble-note.png"),
  "bubble-cloud": require("../../../assets/growth/v1/bubble-cloud.png"),
  "bubble-green": require("../../../assets/growth/v1/bubble-green.png"),
  "bubble-mist": require("../../../assets/growth/v1/bubble-mist.png"),
  "bubble-ticket": require("../../../assets/growth/v1/bubble-ticket.png"),
  "bubble-bookmark": require("../../../assets/growth/v1/bubble-bookmark.png"),
  "bubble-fold": require("../../../assets/growth/v1/bubble-fold.png"),
  "bubble-envelope": require("../../../assets/growth/v1/bubble-envelope.png"),
  "bubble-moon": require("../../../assets/growth/v1/bubble-moon.png"),
  "bubble-evening": require("../../../assets/growth/v1/bubble-evening.png"),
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

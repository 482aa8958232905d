/** The product's web pages; each edition has its own. Both are settings of the build. */
export const webOrigins = {
  domestic: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN_CN ?? "",
  international: process.env.EXPO_PUBLIC_OSTREL_WEB_ORIGIN ?? "",
};

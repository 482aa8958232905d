/** What the build was told. Empty texts stand for settings that are missing. */
export interface Environment {
  apiBaseUrl: string;
  webSocketUrl: string;
  /** The product's web pages; the domestic edition has its own. */
  webOrigin: string;
  domesticWebOrigin: string;
  /** Where the update service keeps code and pictures. */
  updateAssetHosts: string[];
  /** The updates that testers get; empty in builds without them. */
  debugUpdateChannel: string;
  /** Where the development server that served this code may be found, likeliest first. */
  developmentHosts: string[];
}

/** Settings from the build. A missing setting is an empty text. */
export interface Environment {
  apiBaseUrl: string;
  webSocketUrl: string;
  /** The product's web pages; the domestic edition has its own. */
  webOrigin: string;
  domesticWebOrigin: string;
  /** Hosts from which the update service loads code and pictures. */
  updateAssetHosts: string[];
  /** The update channel for testers; empty in builds without such a channel. */
  debugUpdateChannel: string;
  /** Addresses where the development server of this code may be found, likeliest first. */
  developmentHosts: string[];
}

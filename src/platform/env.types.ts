/** What the build was told. Empty texts stand for settings that are missing. */
export type Environment = {
  apiBaseUrl: string;
  webSocketUrl: string;
  isDevelopment: boolean;
  /** Where the development server that served this code may be found, likeliest first. */
  developmentHosts: string[];
};

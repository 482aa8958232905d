/** In a file without the tables, so that a stored database that is up to date can open before they are loaded. */
export const DATABASE_VERSION = 35;

/** Not in the file with the tables, so that a stored database that is up to date can open before they are loaded. */
export const DATABASE_VERSION = 35;

/** Rises with every change to an index, which needs no new version of the tables. */
export const INDEXES_VERSION = 1;

/** Not in the file with the tables, so that a stored database that is up to date can open before they are loaded. */
export const DATABASE_VERSION = 35;

/** To be raised with every change to an index. The version of the tables can stay as it is then. */
export const INDEXES_VERSION = 1;

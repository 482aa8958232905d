/** Apart from the tables, so that a stored database that is up to date opens before they are evaluated. */
export const DATABASE_VERSION = 35;

/** The browser's back button belongs to its history. */
export const takeBackButton = (_listener: () => void) => () => undefined;

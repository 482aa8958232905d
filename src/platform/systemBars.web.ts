/** Browsers have no such bars. */
export const SystemBars = (_: { scheme: "light" | "dark" }) => null;

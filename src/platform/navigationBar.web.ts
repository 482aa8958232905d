/** Browsers have no such bar. */
export function setNavigationBarScheme(_scheme: "light" | "dark"): void {}

import { NavigationBar } from "expo-navigation-bar";

/** Colours the buttons of the system's navigation bar for a page of this scheme. */
export function setNavigationBarScheme(scheme: "light" | "dark"): void {
  NavigationBar.setStyle(scheme === "dark" ? "light" : "dark");
}

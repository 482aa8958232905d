/*
 * Reuses the browser's update service, but with a fixed runtime version.
 */
import type { Updates } from "./updates.types";
import { updates as inBrowser } from "./updates.web";

export const updates: Updates = { ...inBrowser, runtimeVersion: "1.0.0" };

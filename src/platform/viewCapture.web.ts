/*
 * Offers no view capture in browsers, so callers must handle undefined.
 */
import type { ViewCapture } from "./viewCapture";

export const viewCapture: ViewCapture | undefined = undefined;

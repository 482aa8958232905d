/*
 * Joins the preset's parts into its entry module, with a theme that is dark in any environment.
 */
import { defaultAppearance } from "./appearance";
import { night } from "./palette";
import type { PresentationTheme } from "./types";

export * from "./index";

export const theme = (): PresentationTheme => ({ appearance: defaultAppearance, colorScheme: "dark", colors: night });

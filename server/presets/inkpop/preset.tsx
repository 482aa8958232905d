/*
 * Joins the preset's parts into its entry module and picks the palette by the environment's colour
 * scheme.
 */
import { defaultAppearance } from "./appearance";
import { palettes } from "./palette";
import type { PresentationEnvironment, PresentationTheme } from "./types";

export * from "./index";

export const theme = ({ colorScheme }: PresentationEnvironment): PresentationTheme => ({
  appearance: defaultAppearance,
  colors: palettes[colorScheme],
});

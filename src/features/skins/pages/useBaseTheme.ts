import { useContext } from "react";
import { PresentationScopeContext } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

/** The theme before the worn skin changed it: previews of other skins start from there. */
export function useBaseTheme() {
  const theme = useTheme();
  return useContext(PresentationScopeContext).baseTheme ?? theme;
}

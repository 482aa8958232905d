import { useContext } from "react";
import { PresentationScopeContext } from "@/slots/seam";
import { useTheme } from "@/slots/theme";

/** The theme before the worn skin changed it: previews of other skins start from there. */
export function useBaseTheme() {
  const theme = useTheme();
  return useContext(PresentationScopeContext).baseTheme ?? theme;
}

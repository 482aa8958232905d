import { useContext } from "react";
import { PresentationScopeContext } from "@/slots/seam";
import { useTheme } from "@/slots/theme";

/** The theme without the changes of the worn skin. Previews of other skins are based on it. */
export function useBaseTheme() {
  const theme = useTheme();
  return useContext(PresentationScopeContext).baseTheme ?? theme;
}

/*
 * Renders the keepsake pages only once `presentationFonts` have loaded, so their text isn't
 * measured in a fallback font.
 */
import { useFonts } from "expo-font";
import { Slot } from "expo-router";
import { presentationFonts } from "@/slots/runtime/fonts";

export default function KeepsakeLayout() {
  const [loaded] = useFonts(presentationFonts);
  return loaded ? <Slot /> : null;
}

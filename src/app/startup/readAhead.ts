import { loadAsync } from "expo-font";
import { companionDatabase } from "@/data/database";
import { presentationFonts } from "@/presentation/runtime/fonts";
import { iconFonts } from "@/presentation/runtime/iconFonts";
import { clearRetiredSkinStorage } from "@/session/retiredSkins";
import { brandDrawn } from "./moments";

// First, as its database takes the browser longer to open than the brand to be drawn.
clearRetiredSkinStorage().catch(() => undefined);
// The device reads these beside the app's own start. Who needs them asks again, and meets a failure then.
loadAsync(presentationFonts).catch(() => undefined);
void brandDrawn.reached.then(() => {
  companionDatabase.ready().catch(() => undefined);
  // Else the first page would show its buttons empty for a moment. The brand has none.
  loadAsync(iconFonts).catch(() => undefined);
});

import { loadAsync } from "expo-font";
import { companionDatabase } from "@/data/database";
import { presentationFonts } from "@/presentation/runtime/fonts";
import { iconFonts } from "@/presentation/runtime/iconFonts";
import { brandDrawn } from "./nativeSplash";

// The device reads these beside the app's own start. Who needs them asks again, and meets a failure then.
loadAsync(presentationFonts).catch(() => undefined);
void brandDrawn.then(() => {
  companionDatabase.ready().catch(() => undefined);
  // Else the first page would show its buttons empty for a moment. The brand has none.
  loadAsync(iconFonts).catch(() => undefined);
});

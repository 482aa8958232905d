import { loadAsync } from "expo-font";
import { companionDatabase } from "@/data/database";
import { clearRetiredSkinStorage } from "@/data/retiredSkins";
import { presentationFonts } from "@/slots/runtime/fonts";
import { iconFonts } from "@/slots/runtime/iconFonts";
import { brandDrawn } from "./moments";

// The database comes first. Its answers reach the app only in pauses of the start, and there are fewer of these once
// the brand is drawn.
companionDatabase.ready().catch(() => undefined);
clearRetiredSkinStorage().catch(() => undefined);
// The device loads the fonts while the app starts. Whatever needs them loads them again, and handles a failure.
loadAsync(presentationFonts).catch(() => undefined);
// Otherwise, the first page would show its buttons without icons for a moment. The brand has no icons, so it comes
// first.
void brandDrawn.reached.then(() => loadAsync(iconFonts)).catch(() => undefined);

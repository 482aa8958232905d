import { loadAsync } from "expo-font";
import { companionDatabase } from "@/data/database";
import { clearRetiredSkinStorage } from "@/data/retiredSkins";
import { presentationFonts } from "@/slots/runtime/fonts";
import { iconFonts } from "@/slots/runtime/iconFonts";
import { brandDrawn } from "./moments";

// Comes first: the app gets a database's answers only in pauses of its start, and there are fewer once the brand is
// drawn.
companionDatabase.ready().catch(() => undefined);
clearRetiredSkinStorage().catch(() => undefined);
// The device loads the fonts while the app starts. Whatever needs them loads them again, and handles a failure.
loadAsync(presentationFonts).catch(() => undefined);
// Otherwise, the first page would show its buttons without icons for a moment. The brand has no icons, so it comes
// first.
void brandDrawn.reached.then(() => loadAsync(iconFonts)).catch(() => undefined);

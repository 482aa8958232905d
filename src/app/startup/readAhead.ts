import { loadAsync } from "expo-font";
import { companionDatabase } from "@/data/database";
import { clearRetiredSkinStorage } from "@/session/retiredSkins";
import { presentationFonts } from "@/slots/runtime/fonts";
import { iconFonts } from "@/slots/runtime/iconFonts";
import { brandDrawn } from "./moments";

// First: each answer of a database waits for a pause in the app's start, and there are fewer once the brand is drawn.
companionDatabase.ready().catch(() => undefined);
clearRetiredSkinStorage().catch(() => undefined);
// The device reads these beside the app's own start. Who needs them asks again, and meets a failure then.
loadAsync(presentationFonts).catch(() => undefined);
// Else the first page would show its buttons empty for a moment. The brand has none.
void brandDrawn.reached.then(() => loadAsync(iconFonts)).catch(() => undefined);

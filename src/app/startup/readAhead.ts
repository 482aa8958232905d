import Feather from "@expo/vector-icons/Feather";
import Ionicons from "@expo/vector-icons/Ionicons";
import { loadAsync } from "expo-font";
import { presentationFonts } from "@/presentation/runtime/fonts";
import { brandDrawn } from "./nativeSplash";

// The device reads these beside the app's own start. Who needs them asks again, and meets a failure then.
loadAsync(presentationFonts).catch(() => undefined);
// Else the first page would show its buttons empty for a moment. The brand has none.
void brandDrawn.then(() => loadAsync({ ...Feather.font, ...Ionicons.font })).catch(() => undefined);

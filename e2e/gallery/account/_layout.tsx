import { useFonts } from "expo-font";
import { Slot } from "expo-router";
import { AppFeedbackLayer } from "@/presentation/feedback";
import { presentationFonts } from "@/presentation/runtime/fonts";

/** These pages speak the language of the browser. */
export default function AccountGalleryLayout() {
  const [loaded] = useFonts(presentationFonts);
  return <AppFeedbackLayer>{loaded ? <Slot /> : null}</AppFeedbackLayer>;
}

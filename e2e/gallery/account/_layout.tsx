import { useFonts } from "expo-font";
import { Slot } from "expo-router";
import { presentationFonts } from "@/slots/runtime/fonts";
import { AppFeedbackLayer } from "@/ui/feedback";

/** These pages speak the language of the browser. */
export default function AccountGalleryLayout() {
  const [loaded] = useFonts(presentationFonts);
  return <AppFeedbackLayer>{loaded ? <Slot /> : null}</AppFeedbackLayer>;
}

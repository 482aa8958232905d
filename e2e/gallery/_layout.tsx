import { Geist_400Regular, Geist_500Medium, Geist_600SemiBold, Geist_700Bold } from "@expo-google-fonts/geist";
import { Newsreader_500Medium } from "@expo-google-fonts/newsreader";
import { useFonts } from "expo-font";
import { Slot } from "expo-router";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { ThemeProvider } from "@/slots/theme";

/** The gallery shows pieces of the app without an account, in the colour scheme of the browser. */
export default function GalleryLayout() {
  const [loaded] = useFonts({
    Geist_400Regular,
    Geist_500Medium,
    Geist_600SemiBold,
    Geist_700Bold,
    Newsreader_500Medium,
  });
  return (
    <SafeAreaProvider>
      <ThemeProvider followSystem>{loaded ? <Slot /> : null}</ThemeProvider>
    </SafeAreaProvider>
  );
}

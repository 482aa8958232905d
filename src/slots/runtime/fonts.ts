import { Allura_400Regular } from "@expo-google-fonts/allura/400Regular";
import { Caveat_600SemiBold } from "@expo-google-fonts/caveat/600SemiBold";
import { Geist_400Regular } from "@expo-google-fonts/geist/400Regular";
import { Geist_400Regular_Italic } from "@expo-google-fonts/geist/400Regular_Italic";
import { Geist_500Medium } from "@expo-google-fonts/geist/500Medium";
import { Geist_600SemiBold } from "@expo-google-fonts/geist/600SemiBold";
import { Geist_700Bold } from "@expo-google-fonts/geist/700Bold";
import { Newsreader_500Medium } from "@expo-google-fonts/newsreader/500Medium";
import { Newsreader_500Medium_Italic } from "@expo-google-fonts/newsreader/500Medium_Italic";
// The whole font has 15 MB. This file holds only the characters of the texts around signing in; all others are drawn in
// the device's own font.
import NotoSerifSCAuthTitle from "../../../assets/fonts/NotoSerifSC-AuthTitle.ttf";

/** Every font that the app loads before its first page, by the family name that styles use. */
export const presentationFonts = {
  AlluraOstrel: Allura_400Regular,
  Caveat_600SemiBold,
  Geist_400Regular,
  Geist_400Regular_Italic,
  Geist_500Medium,
  Geist_600SemiBold,
  Geist_700Bold,
  Newsreader_500Medium,
  Newsreader_500Medium_Italic,
  NotoSerifSCAuthTitle,
};

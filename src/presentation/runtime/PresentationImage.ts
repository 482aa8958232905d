/** The image that skins draw with. */
export { Image as PresentationImage } from "react-native";

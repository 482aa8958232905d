import Feather from "@expo/vector-icons/Feather";
import Ionicons from "@expo/vector-icons/Ionicons";

export const iconFonts = { ...Feather.font, ...Ionicons.font };

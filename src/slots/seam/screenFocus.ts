// The router's own hook throws outside its screens, where sheets and the gallery ask as well.
import { IsFocusedContext } from "expo-router/build/react-navigation/core/useIsFocused";
import { useContext } from "react";

/** Whether the screen around is the one in front; outside any navigator there is only one, so it is. */
export const useScreenFocused = (): boolean => useContext(IsFocusedContext) ?? true;

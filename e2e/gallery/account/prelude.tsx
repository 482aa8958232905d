/*
 * Draws the brand prelude in one of two ways. The interactive mode is frozen at the moment given
 * by `at`, while the other modes show a fixed progress of 0.42 and ignore `at`.
 */
import { useLocalSearchParams } from "expo-router";
import { useSharedValue } from "react-native-reanimated";
import { BrandPrelude } from "@/ui/brand/BrandPrelude";
import { PreludeMoment } from "@/ui/brand/MovingPrelude";

/** The brand prelude: `?mode=interactive|syncing|loading`, and `&at=…` for any moment of its three seconds. */
export default function Prelude() {
  const { mode = "interactive", at = "3000" } = useLocalSearchParams<{
    mode?: "interactive" | "syncing" | "loading";
    at?: string;
  }>();
  // Query parameters are strings, so `at=1500` becomes the number 1500, halfway to the default of
  // 3000. The shared value takes it as its initial value only.
  const elapsed = useSharedValue(Number(at));
  if (mode !== "interactive") return <BrandPrelude mode={mode} progress={0.42} />;
  return <PreludeMoment elapsed={elapsed} reducedMotion={false} canContinue />;
}

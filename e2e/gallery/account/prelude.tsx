import { useLocalSearchParams } from "expo-router";
import { useSharedValue } from "react-native-reanimated";
import { PreludeScene } from "@/presentation/brand/BrandPrelude";

/** The brand prelude: `?mode=interactive|syncing|loading`, and `&at=…` for any moment of its three seconds. */
export default function Prelude() {
  const { mode = "interactive", at = "3000" } = useLocalSearchParams<{
    mode?: "interactive" | "syncing" | "loading";
    at?: string;
  }>();
  const elapsed = useSharedValue(Number(at));
  return <PreludeScene mode={mode} elapsed={elapsed} reducedMotion={false} canContinue progress={0.42} />;
}

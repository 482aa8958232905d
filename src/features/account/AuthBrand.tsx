/*
 * Shows the brand above the sign-in form: a logo on a soft halo, the wordmark and two lines of
 * text chosen by `mode`. The logo starts as an animated drawing and is replaced by the finished
 * one when the animation has run to its end.
 */
import { useContext, useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { cancelAnimation, Easing, useReducedMotion, useSharedValue, withTiming } from "react-native-reanimated";
import { Circle, Defs, RadialGradient, Stop, Svg } from "react-native-svg";
import { scheduleOnRN } from "react-native-worklets";
import { useTranslation } from "@/core/i18n";
import { BusinessRevealContext } from "@/core/revealContext";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { BrandTitle } from "@/ui/brand/BrandTitle";
import { DrawnLogo } from "@/ui/brand/DrawnLogo";
import { ProductText } from "@/ui/kit";
import { OstrelWordmark } from "./OstrelWordmark";

const LOGO_SIZE = 64;
const HALO_SIZE = 160;

/** The header of the sign-in screen. Its logo draws itself once per visit, when the start-up cover has gone. */
export function AuthBrand({ mode }: { mode: "login" | "register" }) {
  const { t } = useTranslation();
  const [welcome, invitation] =
    mode === "login" ? ["welcomeBack", "loginSubtitle"] : ["createAccount", "registerSubtitle"];
  return (
    <View className="items-center">
      <View pointerEvents="none" aria-hidden importantForAccessibility="no-hide-descendants" style={styles.logo}>
        <Halo />
        <SelfDrawingLogo />
      </View>
      <View className="mt-[18px]">
        <OstrelWordmark width={120} />
      </View>
      <BrandTitle className="mt-3 text-center">{t(`auth.${welcome}`)}</BrandTitle>
      <ProductText tone="secondary" className="mt-1 text-center">
        {t(`auth.${invitation}`)}
      </ProductText>
    </View>
  );
}

/**
 * Waits at progress 0 until `revealed` is true, then runs to 1 in 1.1 seconds. `drawn` switches to
 * the finished logo and keeps the effect from starting again.
 */
function SelfDrawingLogo() {
  const revealed = useContext(BusinessRevealContext);
  // With reduced motion, `drawn` is true from the first render, so nothing is animated.
  const [drawn, setDrawn] = useState(useReducedMotion());
  const progress = useSharedValue(0);
  useEffect(() => {
    if (drawn || !revealed) return;
    const timing = { duration: 1100, easing: Easing.bezier(0.4, 0, 0.2, 1) };
    progress.value = withTiming(1, timing, (finished) => {
      "worklet";
      // The callback runs on the UI thread, so the state change has to be scheduled on the React
      // Native thread. A cancelled animation reports `finished` as false and leaves the state
      // alone.
      if (finished) scheduleOnRN(setDrawn, true);
    });
    // Stops the animation if the header goes away halfway.
    return () => cancelAnimation(progress);
  }, [drawn, progress, revealed]);
  return drawn ? <OstrelLogo size={LOGO_SIZE} /> : <DrawnLogo size={LOGO_SIZE} progress={progress} />;
}

function Halo() {
  const { stroke } = useTheme().colors.brandMark;
  return (
    <Svg width={HALO_SIZE} height={HALO_SIZE} style={styles.halo}>
      <Defs>
        <RadialGradient id="authBrandHalo" cx="50%" cy="50%" r="50%">
          <Stop offset="0" stopColor={stroke} stopOpacity={0.2} />
          <Stop offset="1" stopColor={stroke} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Circle cx={HALO_SIZE / 2} cy={HALO_SIZE / 2} r={HALO_SIZE / 2} fill="url(#authBrandHalo)" />
    </Svg>
  );
}

/**
 * Negative, (64 - 160) / 2 = -48, so the larger halo reaches 48 points beyond the logo on each
 * side and shares its centre.
 */
const inset = (LOGO_SIZE - HALO_SIZE) / 2;
const styles = StyleSheet.create({
  logo: { width: LOGO_SIZE, height: LOGO_SIZE, alignItems: "center", justifyContent: "center" },
  halo: { position: "absolute", top: inset, left: inset },
});

/*
 * Runs a linear clock and derives the look of every part from its time. `MovingPrelude` owns the
 * clock and learns when it has run out; `PreludeMoment` only turns a time into a picture, so it
 * can show any moment it is given. Frames pass through shared values, and React renders again just
 * to enable the button at the end.
 */
import { useEffect, useState } from "react";
import { Pressable } from "react-native";
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useDerivedValue,
  useReducedMotion,
  useSharedValue,
  withTiming,
  type SharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon, shadowStyle } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { DrawnLogo } from "./DrawnLogo";
import { PreludeLayout } from "./PreludeLayout";
import { preludeAt, preludeDuration } from "./preludeTimeline";

/** The animated brand screen, with a button to continue. */
export function MovingPrelude({ onContinue }: { onContinue?: () => void }) {
  const reducedMotion = useReducedMotion();
  const elapsed = useSharedValue(0);
  // React state rather than a shared value, because `disabled` and the accessibility props need a
  // render.
  const [finished, setFinished] = useState(false);

  useEffect(() => {
    const duration = preludeDuration(reducedMotion);
    // This is a clock, not a motion: with reduced motion it still has to run its time.
    const timing = { duration, easing: Easing.linear, reduceMotion: ReduceMotion.Never };
    // When the setting for reduced motion changes, the effect runs again and the clock starts over
    // with the other duration.
    elapsed.value = 0;
    // The duration is both target and time, so with linear easing the value is the milliseconds
    // passed: 500 ms after the start it is 500.
    elapsed.value = withTiming(duration, timing, (ended) => {
      "worklet";
      // This callback runs on the UI thread, where React state can't be set directly. After a
      // cancellation `ended` is false, so unmounting doesn't enable anything.
      if (ended) scheduleOnRN(setFinished, true);
    });
    return () => cancelAnimation(elapsed);
  }, [elapsed, reducedMotion]);

  return (
    <PreludeMoment elapsed={elapsed} reducedMotion={reducedMotion} canContinue={finished} onContinue={onContinue} />
  );
}

type PreludeMomentProps = {
  elapsed: SharedValue<number>;
  reducedMotion: boolean;
  canContinue: boolean;
  onContinue?: () => void;
};

/** The prelude at one moment of its time. */
export function PreludeMoment({ elapsed, reducedMotion, canContinue, onContinue }: PreludeMomentProps) {
  // Calculated once per frame and read by all parts, which keeps them in step.
  const look = useDerivedValue(() => preludeAt(elapsed.value, reducedMotion));
  // `DrawnLogo` takes a shared number, not the whole look.
  const drawn = useDerivedValue(() => look.value.logo.drawn);
  // These are hooks despite the object around them: keep them unconditional and in the same order.
  const moving = {
    whole: useAnimatedStyle(() => ({ opacity: look.value.opacity })),
    logo: useAnimatedStyle(() => ({
      opacity: look.value.logo.opacity,
      transform: [{ scale: look.value.logo.scale }],
    })),
    title: useAnimatedStyle(() => ({
      opacity: look.value.title.opacity,
      transform: [{ translateY: look.value.title.offset }],
    })),
    subtitle: useAnimatedStyle(() => ({ opacity: look.value.subtitle.opacity })),
  };
  return (
    <PreludeLayout logo={<DrawnLogo size={72} progress={drawn} />} Part={Animated.View} moving={moving}>
      <ContinueButton enabled={canContinue} look={look} onPress={onContinue} />
    </PreludeLayout>
  );
}

type ContinueButtonProps = {
  enabled: boolean;
  look: SharedValue<ReturnType<typeof preludeAt>>;
  onPress?: () => void;
};

/**
 * `look` decides only how the button appears. It may be visible before the clock has run out, but
 * until `enabled` is true it takes no press and screen readers don't find it.
 */
function ContinueButton({ enabled, look, onPress }: ContinueButtonProps) {
  const { t } = useTranslation();
  const { colors, resolvedTheme } = useTheme();
  const style = useAnimatedStyle(() => ({
    opacity: look.value.button.opacity,
    transform: [{ scale: look.value.button.scale }],
  }));
  return (
    <Animated.View
      style={style}
      aria-hidden={!enabled}
      importantForAccessibility={enabled ? "auto" : "no-hide-descendants"}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("onboarding.brandPreludeContinue")}
        disabled={!enabled}
        onPress={onPress}
        className="h-16 w-16 items-center justify-center rounded-full bg-ostrel-accent-solid active:opacity-80"
        style={{ boxShadow: shadowStyle({ colors, colorScheme: resolvedTheme }, "accent") }}
      >
        <PresentationIcon name="arrow-right" size={24} color={colors.onAccent} />
      </Pressable>
    </Animated.View>
  );
}

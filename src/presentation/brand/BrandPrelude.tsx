/*
 * Shows the brand's logo, title and subtitle, with a button, a sync bar or a spinner below. One
 * shared value, the elapsed time, drives the whole picture: the outer component runs it as a
 * clock, and the scene derives opacities, scales and offsets from it on the UI thread, without a
 * React render for each frame. React hears of the clock just once, when it has run out, and then
 * enables the button. The modes that don't move start at the timeline's end.
 */
import { useEffect, useState, type ReactNode } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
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
import { ScrollArea, Text } from "../kit";
import { PresentationIcon, shadowStyle } from "../seam";
import { useTheme } from "../theme";
import { brandNameFonts, useBrandFonts } from "./brandFonts";
import { DrawnLogo } from "./DrawnLogo";
import { PRELUDE_END, preludeAt, preludeDuration } from "./preludeTimeline";

type BrandPreludeProps = {
  /** What stands below the brand: a button that goes on, the progress of a sync, or a spinner. */
  mode?: "interactive" | "syncing" | "loading";
  /**
   * Called only by a press on the interactive mode's button; the end of the animation doesn't call
   * it.
   */
  onContinue?: () => void;
  /** The share of the sync that is done. */
  progress?: number;
  /** Takes the spinner's place. */
  loadingContent?: ReactNode;
  /** False while the brand's fonts can't be used yet. */
  fontsReady?: boolean;
  /**
   * Both the visible text and the spinner's accessibility label; unused when `loadingContent` is
   * given.
   */
  loadingLabel?: string;
};

/** The brand on a screen of its own. Only the interactive one moves: the others may cover it at any moment. */
export function BrandPrelude({ mode = "interactive", ...props }: BrandPreludeProps) {
  const reducedMotion = useReducedMotion();
  const moving = mode === "interactive";
  // The still modes begin at the end, so that their very first frame already shows the finished
  // picture.
  const elapsed = useSharedValue(moving ? 0 : PRELUDE_END);
  const [finished, setFinished] = useState(false);

  useEffect(() => {
    if (!moving) {
      elapsed.value = PRELUDE_END;
      return;
    }
    // The same reduced-motion flag goes to `preludeAt` in the scene, so the clock's length and the
    // looks it passes through belong together.
    const duration = preludeDuration(reducedMotion);
    // This is a clock, not a motion: with reduced motion it still has to run its time.
    const timing = { duration, easing: Easing.linear, reduceMotion: ReduceMotion.Never };
    // The animation starts from the current value, so a rerun, as when the mode becomes
    // interactive again, has to go back to 0 first. Since the target equals the duration and the
    // easing is linear, the value is the time in milliseconds: 500 after half a second.
    elapsed.value = 0;
    elapsed.value = withTiming(duration, timing, (ended) => {
      "worklet";
      // The callback runs on the UI thread, while React's state must be set on the JavaScript
      // thread. A cancelled clock reports false here and doesn't enable the button.
      if (ended) scheduleOnRN(setFinished, true);
    });
    // Stops the clock on unmount and before the effect runs again, so that an old run can't report
    // its end later.
    return () => cancelAnimation(elapsed);
  }, [elapsed, moving, reducedMotion]);

  return <PreludeScene {...props} mode={mode} elapsed={elapsed} reducedMotion={reducedMotion} canContinue={finished} />;
}

type PreludeSceneProps = BrandPreludeProps & {
  /**
   * Milliseconds on the prelude's timeline. The scene only reads it; whoever renders the scene
   * moves it.
   */
  elapsed: SharedValue<number>;
  reducedMotion: boolean;
  canContinue: boolean;
};

/** The prelude at one moment of its time. */
export function PreludeScene({ elapsed, reducedMotion, canContinue, ...props }: PreludeSceneProps) {
  // `mode` has no default here: without one, nothing stands below the brand.
  const { mode, fontsReady = true, onContinue, progress = 0 } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { serifItalic } = useBrandFonts();
  // Computed once for each change of the time. The styles below and the button all read this one
  // look, so they can't drift apart.
  const look = useDerivedValue(() => preludeAt(elapsed.value, reducedMotion));
  // The logo takes its drawing progress as a shared value of its own, so this part is split off.
  const drawn = useDerivedValue(() => look.value.logo.drawn);
  // Lies on the outermost view, so it fades the background and everything on it, on top of each
  // part's own opacity.
  const whole = useAnimatedStyle(() => ({ opacity: look.value.opacity }));
  const logo = useAnimatedStyle(() => ({
    opacity: look.value.logo.opacity,
    transform: [{ scale: look.value.logo.scale }],
  }));
  const title = useAnimatedStyle(() => ({
    opacity: look.value.title.opacity,
    transform: [{ translateY: look.value.title.offset }],
  }));
  const subtitle = useAnimatedStyle(() => ({ opacity: look.value.subtitle.opacity }));

  return (
    <Animated.View style={[{ flex: 1, backgroundColor: colors.surface }, whole]}>
      <ScrollArea
        contentContainerStyle={{
          flexGrow: 1,
          alignItems: "center",
          justifyContent: "space-between",
          gap: 40,
          paddingTop: 218,
          paddingBottom: 98,
          paddingHorizontal: 20,
        }}
      >
        <View className="items-center">
          <Animated.View accessible accessibilityRole="image" accessibilityLabel={t("common.brand")} style={logo}>
            <DrawnLogo size={72} progress={drawn} />
          </Animated.View>
          <Animated.View style={title}>
            <Text
              accessibilityRole="header"
              className="mt-10 text-center text-[34px]/[42px] text-ostrel-ink"
              style={fontsReady ? { fontFamily: brandNameFonts.upright } : { fontWeight: "600" }}
            >
              {t("onboarding.brandPreludeTitle")}
            </Text>
          </Animated.View>
          <Animated.View style={subtitle}>
            <Text
              className="mt-3.5 text-center text-[17px]/[26px] text-ostrel-secondary"
              style={fontsReady ? { fontFamily: serifItalic } : { fontStyle: "italic" }}
            >
              {t("onboarding.brandPreludeSubtitle")}
            </Text>
          </Animated.View>
        </View>
        {mode === "syncing" && <SyncProgress progress={progress} />}
        {mode === "interactive" && <ContinueButton enabled={canContinue} look={look} onPress={onContinue} />}
        {mode === "loading" && <Loading {...props} />}
      </ScrollArea>
    </Animated.View>
  );
}

type ContinueButtonProps = {
  enabled: boolean;
  /**
   * The shared value itself, not its current content: the button follows the timeline without
   * being rendered again.
   */
  look: SharedValue<ReturnType<typeof preludeAt>>;
  onPress?: () => void;
};

/**
 * The look comes from the timeline, but whether the button works comes from React. Until `enabled`
 * is true, it may already be visible, yet it ignores presses and is hidden from screen readers on
 * each platform.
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

function SyncProgress({ progress }: { progress: number }) {
  const { t } = useTranslation();
  // Limited to the range first, then rounded: 0.456 gives 46, 1.2 gives 100 and -0.1 gives 0. The
  // bar's width, the accessibility value and the text all use this number, so they agree.
  const percent = Math.round(Math.min(Math.max(progress, 0), 1) * 100);
  return (
    <View className="w-60">
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel={t("common.syncingData")}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
        className="h-1 overflow-hidden rounded-full bg-ostrel-border"
      >
        <View className="h-full rounded-full bg-ostrel-accent-solid" style={{ width: `${percent}%` }} />
      </View>
      <View className="mt-3 flex-row justify-between">
        <Text className="font-geist-medium text-[13px]/[20px] text-ostrel-ink">{t("common.syncingData")}</Text>
        <Text className="font-geist text-[13px]/[20px] text-ostrel-secondary">{percent}%</Text>
      </View>
      <Text className="mt-1 font-geist text-[12px]/[20px] text-ostrel-muted">{t("common.syncingExitWarning")}</Text>
    </View>
  );
}

function Loading({ loadingContent, loadingLabel, fontsReady = true }: BrandPreludeProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // Only undefined brings the spinner. Null counts as content and leaves the place empty.
  if (loadingContent !== undefined) return <View className="items-center">{loadingContent}</View>;
  const label = loadingLabel ?? t("common.loading");
  return (
    <View className="flex-row items-center gap-2.5">
      <ActivityIndicator size="small" color={colors.accent} accessibilityLabel={label} />
      <Text
        aria-live="polite"
        className="text-[13px]/[20px] text-ostrel-secondary"
        style={fontsReady && { fontFamily: "Geist_400Regular" }}
      >
        {label}
      </Text>
    </View>
  );
}

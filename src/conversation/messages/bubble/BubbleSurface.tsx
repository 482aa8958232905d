/*
 * Combines the bubble preferences, the chat surface and the system's wish for less transparency
 * into one background, and wraps the children in a plain view or, if there are press handlers, a
 * pressable. With a blurred backdrop the layers are, from the bottom, the blurred image, a tint in
 * the fill colour, and the content; otherwise the fill is the bubble's own background. The text
 * colour reaches the children through a context.
 */
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View, type PressableProps, type StyleProp, type ViewStyle } from "react-native";
import { useScreenFocused } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { chatSurfaceColor, useChatBackground, useChatSurface } from "@/ui/surface";
import { BubbleImageBackdrop } from "./BubbleImageBackdrop";
import { needsSurface, type BubblePreferences } from "./bubblePreferences";
import { useBubblePreferences, useReducedTransparency } from "./BubblePreferencesProvider";
import { bubbleTextColor, BubbleTextColorContext } from "./bubbleTextColor";

type BubbleSurfaceProps = Pick<PressableProps, "onPress" | "onPressIn" | "onPressOut"> & {
  /** Used in place of the user's. */
  preferences?: BubblePreferences;
  style?: StyleProp<ViewStyle>;
  className?: string;
  /** Blurs also where chat surfaces are opaque. */
  preview?: boolean;
  children?: ReactNode;
};

/** One bubble, as see-through and blurred as the user wants bubbles to be. */
export function BubbleSurface({ preferences: given, preview, children, ...props }: BubbleSurfaceProps) {
  const { colors } = useTheme();
  const surface = useChatSurface();
  const { background } = useChatBackground();
  const focused = useScreenFocused();
  const reduced = useReducedTransparency();
  const chosen = useBubblePreferences().preferences;
  // Given preferences replace the chosen ones as a whole; single fields aren't merged.
  const preferences = given ?? chosen;
  const { blur, blurIntensity } = preferences;
  // Reduced transparency forces 0 even where the preference is null, so the fill below is then
  // computed by `chatSurfaceColor`.
  const transparency = reduced ? 0 : preferences.transparency;
  const styled = needsSurface(preferences);

  const own = StyleSheet.flatten(props.style) ?? {};
  // A colour that isn't a string, such as a platform colour object, isn't passed to
  // `chatSurfaceColor`; the theme's raised surface takes its place.
  const ownColor = typeof own.backgroundColor === "string" ? own.backgroundColor : undefined;
  // A null transparency keeps the bubble's own colour unchanged. Without one, a bubble that needs
  // a surface gets the chat's fill, and any other stays unfilled.
  const fill =
    transparency === null
      ? (own.backgroundColor ?? (styled ? surface.fill(colors.surfaceRaised) : undefined))
      : chatSurfaceColor(ownColor ?? colors.surfaceRaised, transparency);
  // Each condition can switch the blur off by itself, among them a screen out of focus, which
  // spares it the measuring on each frame. `preview` stands in only for an enabled surface.
  const backdrop = focused && blur && !reduced && blurIntensity > 0 && (surface.enabled || preview) ? background : null;
  // An intensity of 40 gives a blur radius of 10.
  const radius = blurIntensity * 0.25;

  // Later styles win, so the computed background replaces the one in `props.style`. It turns
  // transparent over a backdrop because the tint layer already carries the fill, and the clipping
  // keeps the image inside the rounded corners. The padding of 12 applies only if the caller gives
  // neither style nor class.
  const look = {
    // The texts and controls inside speak for themselves.
    accessible: false,
    className: props.className,
    style: [
      // A wide table scrolls in its message instead of widening it.
      { maxWidth: "100%" as const },
      props.style,
      styled && { borderRadius: own.borderRadius ?? 16 },
      styled && !props.style && !props.className && { padding: 12 },
      { backgroundColor: backdrop ? "transparent" : fill },
      backdrop && { overflow: "hidden" as const },
    ],
  };
  // The key remounts the backdrop for another image or radius, which also clears its memory of a
  // failed load.
  const content = (
    <>
      {backdrop && (
        <>
          <BubbleImageBackdrop key={`${backdrop.imageKey}:${radius}`} layer={backdrop} radius={radius} />
          <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: fill }]} />
        </>
      )}
      <BubbleTextColorContext.Provider value={bubbleTextColor(preferences)}>{children}</BubbleTextColorContext.Provider>
    </>
  );
  // Most bubbles can't be pressed. Without handlers for presses, long lists are drawn faster.
  const pressable = props.onPress || props.onPressIn || props.onPressOut;
  if (!pressable) return <View {...look}>{content}</View>;
  return (
    <Pressable
      {...look}
      disabled={!props.onPress}
      onPress={props.onPress}
      onPressIn={props.onPressIn}
      onPressOut={props.onPressOut}
    >
      {content}
    </Pressable>
  );
}

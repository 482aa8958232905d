import { useCallback, useEffect, useState } from "react";
import { Pressable, StyleSheet, View, type LayoutChangeEvent } from "react-native";
import Animated, {
  scrollTo,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedStyle,
  useDerivedValue,
  type SharedValue,
} from "react-native-reanimated";
import { useReducedTransparency } from "@/conversation/messages";
import { useTheme, withAlpha } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { FrostedBackdrop } from "./FrostedBackdrop";

const GAP = 8;

type PreviewTabsProps = {
  titles: string[];
  current: number;
  /** The pager's position, counted in pages. */
  progress: SharedValue<number>;
  onSelect: (index: number) => void;
};

/** The names of the pages. The strip follows the swipe and keeps the current name in the middle. */
export function PreviewTabs({ titles, current, progress, onSelect }: PreviewTabsProps) {
  const strip = useAnimatedRef<Animated.ScrollView>();
  const reducedTransparency = useReducedTransparency();
  const [widths, setWidths] = useState<Record<number, number>>({});
  const [stripWidth, setStripWidth] = useState(0);
  const centres = centresOf(titles.length, widths);

  const offset = useDerivedValue(() => {
    const left = centres[Math.floor(progress.value)];
    const right = centres[Math.ceil(progress.value)];
    if (left === undefined || right === undefined) return 0;
    return left + (right - left) * (progress.value - Math.floor(progress.value));
  }, [centres]);
  useAnimatedReaction(
    () => offset.value,
    (x) => scrollTo(strip, x, 0, false),
  );
  const centre = centres[current];
  const settle = useCallback(() => {
    if (centre !== undefined) strip.current?.scrollTo({ x: centre, animated: false });
  }, [centre, strip]);
  useEffect(settle, [settle, stripWidth]);

  const measure = (index: number) => (event: LayoutChangeEvent) => {
    const { width } = event.nativeEvent.layout;
    setWidths((known) => (known[index] === width ? known : { ...known, [index]: width }));
  };
  return (
    <Animated.ScrollView
      ref={strip}
      horizontal
      testID="skin-preview-tabs"
      role="tablist"
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => setStripWidth(nativeEvent.layout.width)}
      onContentSizeChange={settle}
      contentContainerStyle={{ gap: GAP, paddingHorizontal: stripWidth / 2 }}
      style={{ flexGrow: 0 }}
    >
      {titles.map((title, index) => (
        <PreviewSceneTab
          key={title}
          title={title}
          position={index}
          progress={progress}
          reducedTransparency={reducedTransparency}
          aria-selected={index === current}
          onLayout={measure(index)}
          onPress={() => onSelect(index)}
        />
      ))}
    </Animated.ScrollView>
  );
}

/** The middle of each tab, as far as all before it have been measured. */
function centresOf(count: number, widths: Record<number, number>): number[] {
  const centres: number[] = [];
  let start = 0;
  for (let index = 0; index < count; index++) {
    const width = widths[index];
    if (width === undefined) break;
    centres.push(start + width / 2);
    start += width + GAP;
  }
  return centres;
}

type PreviewSceneTabProps = {
  title: string;
  position: number;
  progress: SharedValue<number>;
  reducedTransparency: boolean;
  "aria-selected": boolean;
  onLayout: (event: LayoutChangeEvent) => void;
  onPress: () => void;
};

function PreviewSceneTab({ title, position, progress, reducedTransparency, ...press }: PreviewSceneTabProps) {
  const { colors, resolvedTheme } = useTheme();
  // In the dark theme the raised surface is darker than its surroundings, so it wouldn't stand out.
  const highlight = resolvedTheme === "dark" ? withAlpha(colors.ink, 0.22) : withAlpha(colors.surfaceRaised, 0.45);
  const emphasis = useDerivedValue(() => Math.max(0, 1 - Math.abs(progress.value - position)));
  const shown = useAnimatedStyle(() => ({ opacity: emphasis.value }));
  const hidden = useAnimatedStyle(() => ({ opacity: 1 - emphasis.value }));
  const text = { color: colors.ink, fontSize: 13, lineHeight: 18 };
  const medium = { ...text, fontFamily: "Geist_500Medium" };
  const content = (
    <View style={[styles.tab, { backgroundColor: withAlpha(colors.surface, 0.25) }]}>
      {/* This invisible text gives the tab a fixed width, because emphasized text is wider. */}
      <Text aria-hidden style={[medium, { opacity: 0 }]}>
        {title}
      </Text>
    </View>
  );
  return (
    <Pressable {...press} accessibilityRole="tab" accessibilityLabel={title} style={styles.frame}>
      {reducedTransparency ? (
        <View style={{ backgroundColor: colors.surfaceRaised }}>{content}</View>
      ) : (
        <FrostedBackdrop intensity={24}>{content}</FrostedBackdrop>
      )}
      <View aria-hidden pointerEvents="none" style={StyleSheet.absoluteFill}>
        <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: highlight }, shown]} />
        <Animated.View testID="skin-preview-tab-active" style={[styles.title, shown]}>
          <Text style={medium}>{title}</Text>
        </Animated.View>
        <Animated.View testID="skin-preview-tab-inactive" style={[styles.title, hidden]}>
          <Text style={{ ...text, fontFamily: "Geist_400Regular" }}>{title}</Text>
        </Animated.View>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  frame: { borderRadius: 999, overflow: "hidden" },
  tab: { minHeight: 44, paddingHorizontal: 16, justifyContent: "center" },
  title: { ...StyleSheet.absoluteFill, alignItems: "center", justifyContent: "center" },
});

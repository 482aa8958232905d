import { StyleSheet } from "react-native";
import { ClippingScrollView } from "react-native-keyboard-controller";
import Animated, { useAnimatedProps, useAnimatedScrollHandler, useAnimatedStyle } from "react-native-reanimated";
import { useFocusFollowing } from "@/ui/touch/focusFollowing";
import { EDGE_FADE } from "./edgeFade";
import type { ViewportScrollViewProps } from "./viewportScroll.types";

const AnimatedClippingScrollView = Animated.createAnimatedComponent(ClippingScrollView);

export function ViewportScrollView(props: ViewportScrollViewProps) {
  const { listRef, handlers, onMeasure, bottomInset, leadingChildren, ...scrollView } = props;
  const onScroll = useAnimatedScrollHandler(handlers);
  const focusFollowing = useFocusFollowing();
  // Adds space below the content that counts neither in the content's size nor in scroll events.
  const roomBelow = useAnimatedProps(() => ({ contentInsetBottom: bottomInset?.value ?? 0 }));
  // The composer is see-through, so no row may be drawn below it. The frame, which cuts the rows off, moves up by the
  // covered height, and the list in it moves back down. The frame then lies over the header and must let touches
  // through to it.
  const frame = useAnimatedStyle(() => ({ transform: [{ translateY: -(bottomInset?.value ?? 0) }] }));
  const list = useAnimatedStyle(() => ({ transform: [{ translateY: bottomInset?.value ?? 0 }] }));
  return (
    <Animated.View style={[styles.frame, frame]} pointerEvents="box-none">
      <AnimatedClippingScrollView animatedProps={roomBelow} style={[styles.fill, list]}>
        <Animated.ScrollView
          {...scrollView}
          ref={listRef}
          onScroll={onScroll}
          // Android drops scroll events that follow each other faster than this, even the last one. With a larger value
          // the list might not learn that it has arrived.
          scrollEventThrottle={1}
          onLayout={(event) => onMeasure({ height: event.nativeEvent.layout.height })}
          onContentSizeChange={(_width, contentHeight) => onMeasure({ contentHeight })}
          maintainVisibleContentPosition={{ minIndexForVisible: leadingChildren }}
          fadingEdgeLength={EDGE_FADE}
          {...focusFollowing}
        />
      </AnimatedClippingScrollView>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  frame: { flex: 1, overflow: "hidden" },
});

import { StyleSheet } from "react-native";
import { ClippingScrollView } from "react-native-keyboard-controller";
import Animated, { useAnimatedProps, useAnimatedScrollHandler, useAnimatedStyle } from "react-native-reanimated";
import { EDGE_FADE } from "./edgeFade";
import type { ViewportScrollViewProps } from "./viewportScroll.types";

const AnimatedClippingScrollView = Animated.createAnimatedComponent(ClippingScrollView);

export function ViewportScrollView(props: ViewportScrollViewProps) {
  const { listRef, handlers, onMeasure, bottomInset, leadingChildren, ...scrollView } = props;
  const onScroll = useAnimatedScrollHandler(handlers);
  // Makes room below the content which neither its size nor the scroll events count.
  const roomBelow = useAnimatedProps(() => ({ contentInsetBottom: bottomInset?.value ?? 0 }));
  // The composer lets the page's background through, so no row may be drawn below it: the frame moves up by what is
  // covered, and the list in it moves back.
  const frame = useAnimatedStyle(() => ({ transform: [{ translateY: -(bottomInset?.value ?? 0) }] }));
  const list = useAnimatedStyle(() => ({ transform: [{ translateY: bottomInset?.value ?? 0 }] }));
  return (
    <Animated.View style={[styles.frame, frame]}>
      <AnimatedClippingScrollView animatedProps={roomBelow} style={[styles.fill, list]}>
        <Animated.ScrollView
          {...scrollView}
          ref={listRef}
          onScroll={onScroll}
          onLayout={(event) => onMeasure({ height: event.nativeEvent.layout.height })}
          onContentSizeChange={(_width, contentHeight) => onMeasure({ contentHeight })}
          maintainVisibleContentPosition={{ minIndexForVisible: leadingChildren }}
          fadingEdgeLength={EDGE_FADE}
        />
      </AnimatedClippingScrollView>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  frame: { flex: 1, overflow: "hidden" },
});

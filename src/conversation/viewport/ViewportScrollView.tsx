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
  // Makes room below the content which neither its size nor the scroll events count.
  const roomBelow = useAnimatedProps(() => ({ contentInsetBottom: bottomInset?.value ?? 0 }));
  // The composer lets the page's background through, so no row may be drawn below it: the frame moves up by what is
  // covered, and the list in it moves back. The frame then lies over the header, whose touches it must leave alone.
  const frame = useAnimatedStyle(() => ({ transform: [{ translateY: -(bottomInset?.value ?? 0) }] }));
  const list = useAnimatedStyle(() => ({ transform: [{ translateY: bottomInset?.value ?? 0 }] }));
  return (
    <Animated.View style={[styles.frame, frame]} pointerEvents="box-none">
      <AnimatedClippingScrollView animatedProps={roomBelow} style={[styles.fill, list]}>
        <Animated.ScrollView
          {...scrollView}
          ref={listRef}
          onScroll={onScroll}
          // Android drops the events that come earlier than this, the last one too: the list would stand at its
          // destination and never know.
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

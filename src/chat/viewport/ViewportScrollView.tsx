import { ClippingScrollView } from "react-native-keyboard-controller";
import Animated, { useAnimatedProps, useAnimatedScrollHandler } from "react-native-reanimated";

import type { ViewportScrollViewProps } from "./viewportScroll.types";

const AnimatedClippingScrollView = Animated.createAnimatedComponent(ClippingScrollView);

export function ViewportScrollView(props: ViewportScrollViewProps) {
  const { listRef, handlers, onMeasure, bottomInset, leadingChildren, ...scrollView } = props;
  const onScroll = useAnimatedScrollHandler(handlers);
  // Makes room below the content which neither its size nor the scroll events count.
  const roomBelow = useAnimatedProps(() => ({ contentInsetBottom: bottomInset?.value ?? 0 }));
  return (
    <AnimatedClippingScrollView animatedProps={roomBelow} style={{ flex: 1 }}>
      <Animated.ScrollView
        {...scrollView}
        ref={listRef}
        onScroll={onScroll}
        onLayout={(event) => onMeasure({ height: event.nativeEvent.layout.height })}
        onContentSizeChange={(_width, contentHeight) => onMeasure({ contentHeight })}
        maintainVisibleContentPosition={{ minIndexForVisible: leadingChildren }}
      />
    </AnimatedClippingScrollView>
  );
}

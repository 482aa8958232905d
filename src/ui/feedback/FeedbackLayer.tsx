import { createContext, useContext, useLayoutEffect, useState, useSyncExternalStore, type ReactNode } from "react";
import { StyleSheet, View, type LayoutChangeEvent } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, type SharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import type { FeedbackController, FeedbackEntry } from "@/core/feedback/feedback";
import { KeyboardLayoutOwnership } from "../keyboard/ownership";

const DepthContext = createContext(-1);
const GAP = 12;

type FeedbackLayerProps = {
  controller: Pick<FeedbackController, "attachHost" | "dismiss" | "subscribe" | "getSnapshot">;
  render: (entry: FeedbackEntry, dismiss: () => void) => ReactNode;
  children?: ReactNode;
};

/** Shows toasts above its children. The innermost layer takes them over, so that no modal hides one. */
export function FeedbackLayer({ controller, render, children }: FeedbackLayerProps) {
  const depth = useContext(DepthContext) + 1;
  const [host] = useState(() => ({}));
  const snapshot = useSyncExternalStore(controller.subscribe, controller.getSnapshot, controller.getSnapshot);
  const insets = useSafeAreaInsets();
  const { covered, coveredByMenu } = useContext(KeyboardLayoutOwnership) ?? {};
  const layerHeight = useSharedValue(0);
  const toastHeight = useSharedValue(0);
  const bottom = Math.max(insets.bottom, GAP) + GAP;
  const top = Math.max(insets.top, GAP);
  const aboveControls = useAnimatedStyle(() => {
    // If a sheet leaves too little room above it, the toast stays at the top of the screen.
    const highest = Math.max(0, layerHeight.value - toastHeight.value - bottom - top);
    const lowest = (covered?.value ?? 0) + (coveredByMenu?.value ?? 0);
    return { transform: [{ translateY: -Math.min(lowest, highest) }] };
  });
  useLayoutEffect(() => controller.attachHost(host, depth), [controller, host, depth]);

  const entry = snapshot.host === host ? snapshot.entry : undefined;
  return (
    <DepthContext.Provider value={depth}>
      <View style={styles.layer} onLayout={noteHeight(layerHeight)}>
        <View style={styles.layer}>{children}</View>
        {entry && (
          <Animated.View
            pointerEvents="box-none"
            onLayout={noteHeight(toastHeight)}
            style={[
              styles.host,
              { bottom, left: Math.max(insets.left, 16), right: Math.max(insets.right, 16) },
              aboveControls,
            ]}
          >
            {render(entry, () => controller.dismiss(entry.id))}
          </Animated.View>
        )}
      </View>
    </DepthContext.Provider>
  );
}

const noteHeight =
  (height: SharedValue<number>) =>
  ({ nativeEvent }: LayoutChangeEvent) =>
    void (height.value = nativeEvent.layout.height);

const styles = StyleSheet.create({
  layer: { flex: 1 },
  host: { position: "absolute", alignItems: "center", zIndex: 1000, elevation: 100 },
});

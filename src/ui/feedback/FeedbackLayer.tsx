import { createContext, useContext, useLayoutEffect, useState, useSyncExternalStore, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import type { FeedbackController, FeedbackEntry } from "@/core/feedback/feedback";
import { KeyboardLayoutOwnership } from "../keyboard/ownership";

const DepthContext = createContext(-1);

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
  const covered = useContext(KeyboardLayoutOwnership)?.covered;
  const aboveComposer = useAnimatedStyle(() => ({ transform: [{ translateY: -(covered?.value ?? 0) }] }));
  useLayoutEffect(() => controller.attachHost(host, depth), [controller, host, depth]);

  const entry = snapshot.host === host ? snapshot.entry : undefined;
  return (
    <DepthContext.Provider value={depth}>
      <View style={styles.layer}>
        <View style={styles.layer}>{children}</View>
        {entry && (
          <Animated.View
            pointerEvents="box-none"
            style={[
              styles.host,
              {
                bottom: Math.max(insets.bottom, 12) + 12,
                left: Math.max(insets.left, 16),
                right: Math.max(insets.right, 16),
              },
              aboveComposer,
            ]}
          >
            {render(entry, () => controller.dismiss(entry.id))}
          </Animated.View>
        )}
      </View>
    </DepthContext.Provider>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1 },
  host: { position: "absolute", alignItems: "center", zIndex: 1000, elevation: 100 },
});

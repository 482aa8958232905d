import { useState, type ReactNode } from "react";
import { StyleSheet, View, type GestureResponderEvent } from "react-native";
import { DOUBLE_TAP_MS, useHasLasted } from "@/core/shared/useHasLasted";

/** As far as the taps of a double tap lie apart. */
const REACH = 24;

let lastTouch: { pageX: number; pageY: number } | undefined;

/** Asked of every touch before whatever lies under it; it takes none. */
function noteTouch({ nativeEvent: { pageX, pageY } }: GestureResponderEvent): false {
  lastTouch = { pageX, pageY };
  return false;
}

/**
 * A double tap's second half often finds the page that the first one has opened, and would press what happens to lie
 * there. Only that place is closed, and only until then: whoever taps quickly elsewhere means it.
 */
export function OpenedPage({ children }: { children: ReactNode }) {
  return (
    <View style={styles.fill} onStartShouldSetResponderCapture={noteTouch}>
      {children}
      <OpeningTouch />
    </View>
  );
}

function OpeningTouch() {
  const [place] = useState(lastTouch);
  const hasLasted = useHasLasted(DOUBLE_TAP_MS);
  if (hasLasted || !place) return null;
  return <View style={[styles.touch, { left: place.pageX - REACH, top: place.pageY - REACH }]} />;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  touch: { position: "absolute", width: 2 * REACH, height: 2 * REACH },
});

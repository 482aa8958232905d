import { useCallback, useLayoutEffect, useState, type ReactNode, type RefObject } from "react";
import { StyleSheet, useWindowDimensions, View, type HostInstance } from "react-native";
import { ScrollArea } from "@/ui/kit";
import { placeMenu, type MenuPlacement } from "./menuPlacement";

type ChatAnchoredMenuProps = {
  anchor: RefObject<HostInstance | null>;
  /** The surrounding view. The menu stays within it. */
  container: RefObject<HostInstance | null>;
  width: number;
  /** Opens the menu above the anchor if there is room. */
  above?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A panel that floats beside the control that opened it. It stays invisible until it knows its place. */
export function ChatAnchoredMenu({ anchor, container, width, above, className, children }: ChatAnchoredMenuProps) {
  const window = useWindowDimensions();
  const [contentHeight, setContentHeight] = useState(0);
  const [placed, setPlaced] = useState<{ place: MenuPlacement; window: object }>();

  const place = useCallback(() => {
    const [anchorFrame, containerFrame] = [anchor, container].map(({ current }) => current?.getBoundingClientRect());
    if (!anchorFrame || !containerFrame?.width || !containerFrame.height || !contentHeight) return;
    const input = { anchor: anchorFrame, container: containerFrame, width, contentHeight, above };
    setPlaced({ place: placeMenu(input), window });
  }, [anchor, container, width, above, contentHeight, window]);
  useLayoutEffect(place, [place]);

  // Measurements for another window size are outdated.
  const shown = placed?.window === window ? placed.place : undefined;
  return (
    <View style={[StyleSheet.absoluteFill, styles.layer]} pointerEvents="box-none" onLayout={place}>
      <View
        className={className}
        pointerEvents={shown ? "auto" : "none"}
        style={[styles.panel, shown ?? { width, opacity: 0 }]}
      >
        <ScrollArea style={styles.scroll} contentContainerStyle={styles.content}>
          <View onLayout={({ nativeEvent }) => setContentHeight(nativeEvent.layout.height)}>{children}</View>
        </ScrollArea>
      </View>
    </View>
  );
}

/** Extra space around the panel within the scroll view, which would otherwise cut off the panel's shadow. */
const SHADOW_ROOM = 24;

const styles = StyleSheet.create({
  layer: { zIndex: 40 },
  panel: { position: "absolute" },
  scroll: { margin: -SHADOW_ROOM, pointerEvents: "box-none" },
  content: { padding: SHADOW_ROOM, pointerEvents: "box-none" },
});

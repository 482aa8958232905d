import { useEffect, useRef, useState } from "react";
import { Pressable, useWindowDimensions, View, type HostInstance } from "react-native";
import Svg, { Path } from "react-native-svg";
import { shadowStyle, useInsets, usePresentationEnvironment } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { menuPanelSides, placeMenuPanel, type Rect } from "./menuPanelPlacement";
import type { MessageMenuItem, MessageMenuTarget } from "./messageMenu.types";

type MessageMenuPanelProps = {
  target: MessageMenuTarget;
  anchor: Rect;
  frame: Rect;
  /** The menu was opened by keyboard or screen reader, so its first item takes the focus. */
  isByKeys: boolean;
  /** Called with the panel's place in the window. */
  onPlaced: (bounds: Rect) => void;
  onClose: () => void;
};

/** The actions of one message, beside it. The first drawing is invisible: it only tells how large the panel is. */
export function MessageMenuPanel({ target, anchor, frame, isByKeys, onPlaced, onClose }: MessageMenuPanelProps) {
  const { colors } = useTheme();
  const environment = usePresentationEnvironment();
  const window = useWindowDimensions();
  const insets = useInsets();
  const [size, setSize] = useState<{ width: number; height: number }>();
  const { items, compact, accessibilityLabel } = target;
  const sides = menuPanelSides({ frame, window, insets });
  const place = size && placeMenuPanel({ anchor, frame, panel: size, window, insets, compact });

  const report = useRef(onPlaced);
  useEffect(() => {
    report.current = onPlaced;
    if (place && size) report.current({ x: frame.x + place.left, y: frame.y + place.top, ...size });
  });

  return (
    <View
      role="menu"
      aria-label={accessibilityLabel}
      accessibilityViewIsModal
      onAccessibilityEscape={onClose}
      onKeyDown={({ nativeEvent: { key } }) => {
        if (key !== "Escape") return;
        onClose();
        target.anchor.current?.focus();
      }}
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
      style={{
        position: "absolute",
        left: place?.left ?? sides.left,
        top: place?.top ?? 0,
        maxWidth: sides.right - sides.left,
        opacity: place ? 1 : 0,
        pointerEvents: place ? "auto" : "none",
        flexDirection: "row",
        flexWrap: "wrap",
        padding: compact ? 0 : 4,
        borderRadius: compact ? 12 : 16,
        borderWidth: 1,
        borderColor: colors.border,
        backgroundColor: colors.messageMenu.background,
        boxShadow: shadowStyle(environment, "float"),
      }}
    >
      {items.map((item, index) => (
        <MenuButton
          key={item.label}
          item={item}
          compact={compact}
          divided={compact && index > 0}
          takesFocus={isByKeys && index === 0 && place !== undefined}
          onPress={() => {
            onClose();
            item.onPress();
          }}
        />
      ))}
      {place && (
        <Svg
          width={12}
          height={6}
          style={{
            position: "absolute",
            left: place.arrowLeft,
            pointerEvents: "none",
            ...(place.above ? { bottom: -6 } : { top: -6 }),
          }}
        >
          <Path d={place.above ? "M0 0h12L6 6z" : "M0 6h12L6 0z"} fill={colors.messageMenu.background} />
        </Svg>
      )}
    </View>
  );
}

type MenuButtonProps = {
  item: MessageMenuItem;
  compact: boolean;
  divided: boolean;
  takesFocus: boolean;
  onPress: () => void;
};

function MenuButton({ item, compact, divided, takesFocus, onPress }: MenuButtonProps) {
  const { colors } = useTheme();
  const button = useRef<HostInstance>(null);
  useEffect(() => {
    if (takesFocus) button.current?.focus();
  }, [takesFocus]);
  return (
    <Pressable
      ref={button}
      role="menuitem"
      aria-label={item.label}
      onPress={onPress}
      style={({ pressed }) => ({
        minWidth: compact ? 58 : 72,
        minHeight: compact ? 44 : 72,
        paddingHorizontal: compact ? 12 : 6,
        alignItems: "center",
        justifyContent: "center",
        gap: 6,
        borderRadius: 12,
        backgroundColor: pressed ? colors.messageMenu.pressed : undefined,
      })}
    >
      {divided && (
        <View
          style={{
            position: "absolute",
            left: 0,
            top: "50%",
            width: 1,
            height: 18,
            marginTop: -9,
            backgroundColor: colors.border,
          }}
        />
      )}
      {!compact && item.icon}
      <Text
        numberOfLines={1}
        className="font-geist"
        style={{
          color: colors.messageMenu.foreground,
          fontSize: compact ? 15 : 13,
          lineHeight: compact ? 20 : 18,
        }}
      >
        {item.label}
      </Text>
    </Pressable>
  );
}

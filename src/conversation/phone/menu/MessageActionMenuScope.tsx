import { useCallback, useEffect, useMemo, useRef, useState, type ReactNode, type RefObject } from "react";
import { StyleSheet, useWindowDimensions, View, type HostInstance } from "react-native";
import { useAnimatedReaction } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { isPartlyOpen } from "@/conversation/keyboard/chatKeyboardGeometry";
import { useKeyboardPosition } from "@/platform/keyboardMotion";
import { useBackButton } from "@/ui/page/useBackButton";
import type { Rect } from "./menuPanelPlacement";
import type { MessageMenuTarget } from "./messageMenu.types";
import { MessageMenuPanel } from "./MessageMenuPanel";

export type MessageMenuController = {
  open: (target: MessageMenuTarget, isByKeys?: boolean) => void;
  /** Closes only this target's menu, or any menu when no target is given. */
  close: (target?: MessageMenuTarget) => void;
  /** The target whose menu is open. */
  selected: MessageMenuTarget | null;
};

type OpenMenu = { target: MessageMenuTarget; anchor: Rect; frame: Rect; isByKeys: boolean };

const frameOf = ({ current }: RefObject<HostInstance | null>): Rect | undefined => {
  const rect = current?.getBoundingClientRect();
  return rect && { x: rect.x, y: rect.y, width: rect.width, height: rect.height };
};

const contains = ({ x, y, width, height }: Rect, pageX: number, pageY: number) =>
  pageX >= x && pageX <= x + width && pageY >= y && pageY <= y + height;

type ScopeProps = {
  /** False closes the menu and lets none open. */
  active: boolean;
  children: (controller: MessageMenuController) => ReactNode;
};

/** Surrounds a conversation: at most one of its messages shows its actions, in a panel above everything in here. */
export function MessageActionMenuScope({ active, children }: ScopeProps) {
  const { width, height } = useWindowDimensions();
  const { progress } = useKeyboardPosition();
  const root = useRef<HostInstance>(null);
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  const current = useRef<Pick<OpenMenu, "target" | "isByKeys">>(undefined);
  const isActive = useRef(active);
  /** The panel's place in the window, updated whenever the panel is placed. */
  const panel = useRef<Rect>(undefined);

  const close = useCallback((target?: MessageMenuTarget) => {
    if (!current.current || (target && target !== current.current.target)) return;
    current.current = undefined;
    panel.current = undefined;
    setMenu(null);
  }, []);
  const open = useCallback(
    (target: MessageMenuTarget, isByKeys = false) => {
      const [anchor, frame] = [frameOf(target.anchor), frameOf(root)];
      if (!isActive.current || target.disabled || !anchor || !frame) return;
      current.current = { target, isByKeys };
      // A tap on a message also closes the keyboard, and the messages move with it. The menu opens where they come to
      // rest.
      if (isPartlyOpen(progress.value)) return;
      setMenu({ target, anchor, frame, isByKeys });
    },
    [progress],
  );
  /** Called when the messages have moved: the panel moves along with its message. */
  const follow = useCallback(() => {
    if (current.current) open(current.current.target, current.current.isByKeys);
  }, [open]);
  useAnimatedReaction(
    () => isPartlyOpen(progress.value),
    (isMoving, wasMoving) => {
      if (wasMoving && !isMoving) scheduleOnRN(follow);
    },
  );

  useEffect(() => {
    isActive.current = active;
    if (!active) close();
  }, [active, close]);
  useEffect(() => close(), [close, width, height]);
  useBackButton(() => close(), menu !== null);

  const selected = menu?.target ?? null;
  const controller = useMemo(() => ({ open, close, selected }), [open, close, selected]);
  return (
    <View
      ref={root}
      collapsable={false}
      style={styles.fill}
      onLayout={follow}
      onStartShouldSetResponderCapture={({ nativeEvent: { pageX, pageY } }) => {
        if (!panel.current || !contains(panel.current, pageX, pageY)) close();
        return false;
      }}
    >
      {children(controller)}
      {menu && (
        <View style={[StyleSheet.absoluteFill, styles.layer]}>
          <MessageMenuPanel
            {...menu}
            onPlaced={(bounds) => (panel.current = bounds)}
            onClose={() => close(menu.target)}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, layer: { zIndex: 100, pointerEvents: "box-none" } });

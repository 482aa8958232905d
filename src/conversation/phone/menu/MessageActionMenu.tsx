import { useEffect, useRef, useState, type ReactNode } from "react";
import { View, type AccessibilityActionEvent, type HostInstance, type KeyDownEvent } from "react-native";
import type { MessageMenuController } from "./MessageActionMenuScope";
import type { MessageMenuItem, MessageMenuTarget } from "./messageMenu.types";
import { useTaps } from "./useTaps";

type MessageActionMenuProps = {
  controller: MessageMenuController;
  items: MessageMenuItem[];
  /** The menu's name for screen readers. */
  accessibilityLabel: string;
  disabled?: boolean;
  /** Shows labels without icons. */
  compact?: boolean;
  /** False closes this anchor's menu. */
  active?: boolean;
  onOpenChange?: (open: boolean) => void;
  /** Called with true after a first tap, and with false once no second tap can follow. */
  onTapped?: (isTapped: boolean) => void;
  /** The text can be selected, so a long press selects it instead of opening the menu. */
  selectableContent?: boolean;
  /** The text offers the same actions in the menu of its selection. */
  nativeSelectionMenu?: boolean;
  /** What a plain tap does. */
  onPress?: () => void;
  pressAccessibilityLabel?: string;
  /** A function is told whether the menu is open, so that it can draw the message highlighted. */
  children?: ReactNode | ((highlighted: boolean) => ReactNode);
};

/** Opens the actions of one message: by a double tap, or by a long press where there is no text to select. */
export function MessageActionMenu(props: MessageActionMenuProps) {
  const {
    controller,
    items,
    disabled = false,
    compact = false,
    active = true,
    onOpenChange,
    onPress,
    children,
  } = props;
  const { accessibilityLabel, selectableContent = false, nativeSelectionMenu = false } = props;
  const { open, close, selected } = controller;
  const anchor = useRef<HostInstance>(null);
  const [target] = useState<MessageMenuTarget>(() => ({ anchor, items, accessibilityLabel, disabled, compact }));
  useEffect(() => void Object.assign(target, { items, accessibilityLabel, disabled, compact }));

  useEffect(() => {
    if (disabled || !active) close(target);
  }, [disabled, active, close, target]);
  useEffect(() => () => close(target), [close, target]);

  const isOpen = selected === target;
  const tellOpen = useRef(onOpenChange);
  useEffect(() => {
    tellOpen.current = onOpenChange;
  });
  useEffect(() => {
    if (!isOpen) return;
    tellOpen.current?.(true);
    return () => tellOpen.current?.(false);
  }, [isOpen]);

  const opensByTouch = !disabled && !nativeSelectionMenu;
  const opensByHolding = !disabled && !selectableContent;
  const taps = useTaps({
    onDoubleTap: opensByTouch ? () => open(target) : undefined,
    onHold: opensByHolding ? () => open(target) : undefined,
    onTap: onPress,
    onTapped: props.onTapped,
  });

  const button = onPress && {
    role: "button" as const,
    "aria-label": props.pressAccessibilityLabel,
    onAccessibilityTap: onPress,
  };
  return (
    <View
      ref={anchor}
      collapsable={false}
      style={{ maxWidth: "100%" }}
      {...taps}
      {...button}
      {...(onPress || !disabled ? reachable({ accessibilityLabel, onPress, onOpen: () => open(target, true) }) : {})}
    >
      {typeof children === "function" ? children(!disabled && isOpen) : children}
    </View>
  );
}

type Reach = { accessibilityLabel: string; onPress?: () => void; onOpen: () => void };

/** Lets users of screen readers and keyboards press the message and open its menu. */
const reachable = ({ accessibilityLabel, onPress, onOpen }: Reach) => ({
  accessible: true,
  tabIndex: 0 as const,
  accessibilityActions: [...(onPress ? [{ name: "activate" }] : []), { name: "longpress", label: accessibilityLabel }],
  onAccessibilityAction: ({ nativeEvent }: AccessibilityActionEvent) =>
    nativeEvent.actionName === "activate" ? onPress?.() : onOpen(),
  onKeyDown({ nativeEvent: { key } }: KeyDownEvent) {
    if (key === "Enter" && onPress) onPress();
    else if (key === "Enter" || key === "ContextMenu") onOpen();
  },
});

/*
 * Shows the memory levels as a menu anchored to another element and reports the choice through
 * callbacks. The outer component only places and sizes the menu; the inner one turns MEMORY_LEVELS
 * into data that the "Menu" presentation draws. No choice is stored here, so the selection moves
 * only when the parent passes a new `value`.
 */
import type { RefObject } from "react";
import type { HostInstance } from "react-native";
import { MEMORY_LEVELS, type MemoryLevel } from "@/conversation/header/memoryLevels";
import { ChatAnchoredMenu } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import { Presentation, PresentationIcon, usePresentationEnvironment } from "@/slots/seam";

type MemoryStrengthMenuContentProps = {
  value: MemoryLevel;
  /** The chat has used memory already, so that it can't be turned off any more. */
  memoryOffUnavailable: boolean;
  onHelp: () => void;
  onChange: (level: MemoryLevel) => void;
  /** Called when the user chooses "off" although it is unavailable. */
  onUnavailable: () => void;
};

type MemoryStrengthMenuProps = MemoryStrengthMenuContentProps & {
  anchor: RefObject<HostInstance | null>;
  container: RefObject<HostInstance | null>;
};

export function MemoryStrengthMenu({ anchor, container, ...content }: MemoryStrengthMenuProps) {
  // Leaves 24 pixels of the window's width free on narrow screens: 300 gives a menu of 276, while
  // 390 gives the full 286.
  const { width } = usePresentationEnvironment();
  return (
    <ChatAnchoredMenu anchor={anchor} container={container} width={Math.min(286, width - 24)}>
      <MemoryStrengthMenuContent {...content} />
    </ChatAnchoredMenu>
  );
}

function MemoryStrengthMenuContent(props: MemoryStrengthMenuContentProps) {
  const { t } = useTranslation();
  const items = MEMORY_LEVELS.map((level) => {
    // Only "off" can be unavailable. It keeps its place in the list and gets a hint, and its
    // `onPress` then calls `onUnavailable` in place of `onChange`.
    const unavailable = level === "off" && props.memoryOffUnavailable;
    return {
      label: t(`chat.memoryLevels.${level}`),
      description: t(`chat.memoryLevels.${level}Description`),
      icon: level === "off" ? "circle" : "layers",
      selected: level === props.value,
      unavailable,
      hint: unavailable ? t("chat.memoryOffUnavailableToast") : undefined,
      onPress: () => (unavailable ? props.onUnavailable() : props.onChange(level)),
    };
  });
  return (
    <Presentation
      name="Menu"
      data={{
        title: t("chat.memoryStrength"),
        description: t("chat.memoryStrengthDescription"),
        help: { label: t("chat.memoryTutorial.open"), onPress: props.onHelp },
        items,
        Icon: PresentationIcon,
      }}
    />
  );
}

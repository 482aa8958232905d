import { useState } from "react";
import type { FocusEvent, ScrollViewProps } from "react-native";
import { create } from "zustand";
import { useScreenReader } from "@/core/shared/accessibilitySettings";

/** True when the user moves the focus by keys and hasn't touched the screen since. */
const useKeys = create(() => ({ areUsed: false }));

export const noteFinger = (): void => useKeys.setState({ areUsed: false });

const kindOf = ({ target }: FocusEvent) => (typeof target === "object" ? target.tagName : undefined);

/** A finger gives the focus to texts and fields only. */
export function noteFocus(event: FocusEvent): void {
  if (kindOf(event) === "RN:View") useKeys.setState({ areUsed: true });
}

/**
 * For everything that scrolls. Android scrolls until the element that takes the focus shows completely. Text that can
 * be selected takes the focus at a mere tap, so the page would jump. Only users who write, use keys or use a screen
 * reader need this scrolling.
 */
export function useFocusFollowing(): Pick<ScrollViewProps, "scrollsChildToFocus" | "onFocus"> {
  const hearsScreen = useScreenReader();
  const usesKeys = useKeys(({ areUsed }) => areUsed);
  const [isWriting, setWriting] = useState(false);
  return {
    scrollsChildToFocus: hearsScreen || usesKeys || isWriting,
    onFocus: (event) => setWriting(kindOf(event) === "RN:TextInput"),
  };
}

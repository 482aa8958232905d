import { useState } from "react";
import type { FocusEvent, ScrollViewProps } from "react-native";
import { create } from "zustand";
import { useScreenReader } from "@/core/shared/accessibilitySettings";

/** Somebody moves the focus by keys, and no finger has come since. */
const useKeys = create(() => ({ areUsed: false }));

export const noteFinger = (): void => useKeys.setState({ areUsed: false });

const kindOf = ({ target }: FocusEvent) => (typeof target === "object" ? target.tagName : undefined);

/** A finger gives the focus to texts and fields only. */
export function noteFocus(event: FocusEvent): void {
  if (kindOf(event) === "RN:View") useKeys.setState({ areUsed: true });
}

/**
 * For whatever scrolls. Android scrolls until all of that shows which takes the focus, and a text that can be selected
 * takes it at a mere tap: the page would jump. Only those who write, use keys or hear the screen need that.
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

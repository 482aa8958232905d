import { useState } from "react";
import type { FocusEvent, ScrollViewProps } from "react-native";
import { create } from "zustand";
import { useScreenReader } from "@/core/shared/accessibilitySettings";

/** The focus is moved by keys, and no finger has come since. */
const useKeys = create(() => ({ areUsed: false }));

export const noteFinger = (): void => useKeys.setState({ areUsed: false });

const kindOf = ({ target }: FocusEvent) => (typeof target === "object" ? target.tagName : undefined);

/** A finger gives the focus to texts and fields only. */
export function noteFocus(event: FocusEvent): void {
  if (kindOf(event) === "RN:View") useKeys.setState({ areUsed: true });
}

/**
 * For whatever scrolls. Android brings all of it into view that takes the focus, and a text that can be selected takes it
 * at a mere tap: the page would jump. It is to follow only those who need that.
 */
export function useFocusFollowing(): Pick<ScrollViewProps, "scrollsChildToFocus" | "onFocus"> {
  const isRead = useScreenReader();
  const isByKeys = useKeys(({ areUsed }) => areUsed);
  const [isWritten, setWritten] = useState(false);
  return {
    scrollsChildToFocus: isRead || isByKeys || isWritten,
    onFocus: (event) => setWritten(kindOf(event) === "RN:TextInput"),
  };
}

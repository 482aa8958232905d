import { useLayoutEffect } from "react";

/**
 * When a window closes, the browser returns the focus to what had it before, and scrolls there. This prevents the
 * scrolling.
 */
export function useFocusReturn(isOpen: boolean): void {
  // Before the window takes the focus.
  useLayoutEffect(() => {
    const opener = document.activeElement;
    if (!isOpen || !(opener instanceof HTMLElement)) return;
    opener.focus = (options) => HTMLElement.prototype.focus.call(opener, { preventScroll: true, ...options });
  }, [isOpen]);
}

import { useLayoutEffect } from "react";

/** A closed window gives the focus back, for which browsers scroll. What was behind it stays where it was left. */
export function useFocusReturn(isOpen: boolean): void {
  // Before the window takes the focus.
  useLayoutEffect(() => {
    const opener = document.activeElement;
    if (!isOpen || !(opener instanceof HTMLElement)) return;
    opener.focus = (options) => HTMLElement.prototype.focus.call(opener, { preventScroll: true, ...options });
  }, [isOpen]);
}

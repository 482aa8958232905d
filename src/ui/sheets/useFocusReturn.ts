/** A phone returns the focus by itself, and scrolls nothing for it. */
export const useFocusReturn = (_isOpen: boolean): void => undefined;

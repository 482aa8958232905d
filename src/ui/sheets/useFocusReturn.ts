/** Android returns the focus by itself, without scrolling. */
export const useFocusReturn = (_isOpen: boolean): void => undefined;

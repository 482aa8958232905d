/** Always false on a phone: there, selecting text never ends with a press. */
export const hasSelectedText = () => false;

/** A phone's own gesture selects, and ends as no press. */
export const hasSelectedText = () => false;

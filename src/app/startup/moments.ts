function createMoment() {
  let reach!: () => void;
  const reached = new Promise<void>((resolve) => (reach = resolve));
  return { reached, reach };
}

/** The user sees the brand. */
export const brandDrawn = createMoment();
/** Fonts, language and theme are applied. From now on, the brand stays only for its deliberate delay. */
export const basicsReady = createMoment();

import type { drawablePicture as onPhone } from "./pixels";

/** Browsers draw every picture with all its pixels. */
export const resizeMethodFor = () => undefined;
export const drawablePicture: typeof onPhone = async (original) => original;

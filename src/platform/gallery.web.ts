import type { Gallery } from "./gallery";

/** Browsers have downloads instead. */
export const gallery: Gallery | undefined = undefined;

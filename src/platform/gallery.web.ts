import type { Gallery } from "./gallery";

/** Browsers download pictures instead. */
export const gallery: Gallery | undefined = undefined;

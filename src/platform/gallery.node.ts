import type { Gallery } from "./gallery";

/** Tests put one in its place. */
export const gallery: Gallery | undefined = undefined;

import type { Gallery } from "./gallery";

/** Node has no picture gallery. */
export const gallery: Gallery | undefined = undefined;

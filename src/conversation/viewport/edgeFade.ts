/** The height over which rows fade out at both ends of the list. The content begins and ends with empty space there. */
export const EDGE_FADE = 16;

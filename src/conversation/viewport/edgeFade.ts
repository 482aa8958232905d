/** Rows fade away over so much at both ends of the list; there its content begins and ends with empty space. */
export const EDGE_FADE = 16;

/** The brand mark: a heart with three circuit traces. `lengths` are those of the strokes, for drawing them as if by a pen. */
export const ostrelLogoGeometry = {
  viewBox: "0 0 73.34 69.32",
  heart:
    "M36.67 13.2C33.6 5.9 27.2 1.4 20 1.4C9.6 1.4 1.4 9.9 1.4 21.2C1.4 42 25.5 58.2 36.67 67.4" +
    "C47.84 58.2 71.94 42 71.94 21.2C71.94 9.9 63.74 1.4 53.34 1.4C46.14 1.4 39.74 5.9 36.67 13.2Z",
  wires: ["36.67,25.6 36.67,42.43", "19.4,18.6 25.4,24.6 25.4,36.63", "53.94,18.6 47.94,24.6 47.94,36.63"],
  dots: [
    { x: 36.67, y: 25.6 },
    { x: 36.67, y: 42.43 },
    { x: 19.4, y: 18.6 },
    { x: 25.4, y: 36.63 },
    { x: 53.94, y: 18.6 },
    { x: 47.94, y: 36.63 },
  ],
  outline: 2.4,
  wire: 2,
  dot: 2,
  lengths: { heart: 224.15, wires: [16.83, 20.52, 20.52] },
};

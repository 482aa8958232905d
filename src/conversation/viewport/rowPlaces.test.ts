import { createRowPlaces } from "./rowPlaces";

const HEADER = 40;

/** Twenty rows of which the last ten are drawn, each 50 px high. */
function somePlaces() {
  const places = createRowPlaces();
  const setKeys = (keys: string[]) => places.setKeys(keys, (key) => keys.indexOf(key));
  const keys = Array.from({ length: 20 }, (_, index) => `row-${index}`);
  setKeys(keys);
  const before = places.roomBefore(10);
  for (let index = 10; index < 20; index++) places.place(`row-${index}`, HEADER + before + (index - 10) * 50, 50);
  return { places, setKeys, keys, before };
}

test("rows that aren't drawn are taken to be as high as the others", () => {
  const { places, before } = somePlaces();
  expect(places.roomBefore(10)).toBe(500);
  expect(places.roomFrom(15)).toBe(250);
  expect(places.layoutAt(10)).toEqual({ y: HEADER + before, height: 50, measured: true });
  // Rows that aren't drawn are placed next to the drawn ones, even when those have moved.
  expect(places.layoutAt(9)).toEqual({ y: HEADER + before - 50, height: 50, measured: false });
  expect(places.layoutAt(20)).toBeUndefined();
});

test("a row counts as measured only in its own place, and keeps its height when it is no longer drawn", () => {
  const { places, setKeys, keys } = somePlaces();
  places.place("row-19", 2000, 170);
  places.remove("row-19");
  expect(places.layoutAt(19)).toMatchObject({ height: 170, measured: false });

  setKeys(["new", ...keys]);
  expect(places.layoutAt(11)).toMatchObject({ height: 50, measured: false });
  expect(places.place("row-10", 1100, 50)).toBe(true);
  expect(places.place("row-10", 1100, 50)).toBe(false);
  expect(places.layoutAt(11)).toMatchObject({ y: 1100, measured: true });
  expect(places.place("gone", 0, 50)).toBe(false);
});

test.each([
  [-500, 10, { first: 0, end: 1 }],
  [HEADER + 100, HEADER + 199, { first: 2, end: 4 }],
  [HEADER + 900, 9000, { first: 18, end: 20 }],
  [8000, 9000, { first: 19, end: 20 }],
])("rows between %d and %d", (top, bottom, expected) => {
  const places = createRowPlaces();
  const keys = Array.from({ length: 20 }, (_, index) => `row-${index}`);
  places.setKeys(keys, (key) => keys.indexOf(key));
  keys.forEach((key, index) => places.place(key, HEADER + index * 50, 50));
  expect(places.rowsBetween(top, bottom)).toEqual(expected);
});

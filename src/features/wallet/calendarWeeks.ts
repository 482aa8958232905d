/** The days of a month in rows of seven, with gaps before the first and after the last. */
export function calendarWeeks<Day>(firstWeekday: number, days: Day[]): (Day | undefined)[][] {
  const cells = [...Array<undefined>(firstWeekday).fill(undefined), ...days];
  return Array.from({ length: Math.ceil(cells.length / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, place) => cells[week * 7 + place]),
  );
}

/*
 * Checks single moments of the prelude's timeline, with and without reduced motion.
 */
import { preludeAt, preludeDuration } from "./preludeTimeline";

it("brings in logo, title, subtitle and button one after the other", () => {
  expect(preludeAt(0, false)).toMatchObject({ opacity: 1, logo: { opacity: 0, drawn: 0 }, title: { offset: 8 } });
  // At 900 ms the logo's ramp has just ended, the title is at (900 - 650) / 500 = 0.5 and the
  // subtitle at (900 - 850) / 500 = 0.1.
  expect(preludeAt(900, false)).toMatchObject({
    logo: { opacity: 1, scale: 1 },
    title: { opacity: 0.5, offset: 4 },
    subtitle: { opacity: 0.1 },
    button: { opacity: 0 },
  });
  expect(preludeAt(preludeDuration(false), false)).toEqual(preludeAt(preludeDuration(true), true));
});

it("only fades with reduced motion", () => {
  expect(preludeAt(100, true)).toMatchObject({ opacity: 0.5, logo: { drawn: 1, scale: 1 }, button: { opacity: 0 } });
  expect(preludeAt(700, true).button).toEqual({ opacity: 0.5, scale: 1 });
});

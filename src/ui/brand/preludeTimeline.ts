/** How much of the time between two moments has passed, from 0 to 1. */
export function ramp(elapsed: number, from: number, to: number): number {
  "worklet";
  return Math.min(Math.max((elapsed - from) / (to - from), 0), 1);
}

export const preludeDuration = (reducedMotion: boolean) => (reducedMotion ? 800 : PRELUDE_END);
const PRELUDE_END = 3000;

/** How every part of the prelude looks after so many milliseconds. */
export function preludeAt(elapsed: number, reducedMotion: boolean) {
  "worklet";
  if (reducedMotion) {
    return {
      opacity: ramp(elapsed, 0, 200),
      logo: { opacity: 1, scale: 1, drawn: 1 },
      title: { opacity: 1, offset: 0 },
      subtitle: { opacity: 1 },
      button: { opacity: ramp(elapsed, 600, 800), scale: 1 },
    };
  }
  const logo = ramp(elapsed, 300, 900);
  const title = ramp(elapsed, 650, 1150);
  const button = ramp(elapsed, 2600, 3000);
  return {
    opacity: 1,
    logo: { opacity: logo, scale: 0.92 + 0.08 * logo, drawn: ramp(elapsed, 300, 1700) },
    title: { opacity: title, offset: 8 * (1 - title) },
    subtitle: { opacity: ramp(elapsed, 850, 1350) },
    button: { opacity: button, scale: 0.92 + 0.08 * button },
  };
}

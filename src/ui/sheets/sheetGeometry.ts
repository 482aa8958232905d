/** Whether a panel that is let go `offset` below its resting place closes; velocities are points per second, down positive. */
export function closesOnRelease(offset: number, panelHeight: number, velocity: number): boolean {
  "worklet";
  return offset >= Math.min(panelHeight * 0.25, 120) || velocity >= 900;
}

/** The backdrop darkens as the panel rises. */
export function backdropOpacity(offset: number, panelHeight: number): number {
  "worklet";
  if (panelHeight > 0) return 1 - Math.min(offset / panelHeight, 1);
  return offset === 0 ? 1 : 0;
}

/*
 * Supplies the labelled press data of the samples, all sharing one handler without effect.
 */
import type { PresentationAction, PresentationPressProps } from "@/slots/seam";

/** Nothing on a sample page does anything. */
export const ignore = () => undefined;

/**
 * The extras are spread last, over the defaults.
 */
export const action = (label: string, more?: { disabled?: boolean }): PresentationAction => ({
  label,
  onPress: ignore,
  ...more,
});

export const press = (accessibilityLabel: string): PresentationPressProps => ({ accessibilityLabel, onPress: ignore });

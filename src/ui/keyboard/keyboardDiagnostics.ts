/** Switches on the records of every frame and layout. */
export const KEYBOARD_GEOMETRY_DIAGNOSTICS: boolean = false;

/** The one logger of whatever concerns the keyboard, so that a day log tells the whole story in order. */
export function logKeyboardDiagnostic(stage: string, data: object = {}): void {
  console.info("[OstrelKeyboard]", { at: new Date().toISOString(), stage, ...data });
}

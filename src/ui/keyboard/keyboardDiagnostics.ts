/** Switches on the records of every frame and layout. */
export const KEYBOARD_GEOMETRY_DIAGNOSTICS: boolean = false;

/** Everything about the keyboard is logged here, so that a day's log has it in order. */
export function logKeyboardDiagnostic(stage: string, data: object = {}): void {
  console.info("[OstrelKeyboard]", { at: new Date().toISOString(), stage, ...data });
}

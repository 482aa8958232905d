export { KeyboardAvoidingLayout } from "./KeyboardAvoidingLayout";
export { KEYBOARD_GEOMETRY_DIAGNOSTICS, logKeyboardDiagnostic } from "./keyboardDiagnostics";
export { KeyboardLayoutOwnership } from "./ownership";

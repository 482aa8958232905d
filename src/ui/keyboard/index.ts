export { KeyboardAvoidingLayout } from "./KeyboardAvoidingLayout";
export { logKeyboardDiagnostic } from "./keyboardDiagnostics";
export { KeyboardLayoutOwnership } from "./ownership";

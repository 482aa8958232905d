export { KeyboardAvoidingLayout } from "./KeyboardAvoidingLayout";
export { logKeyboardDiagnostic } from "./keyboardDiagnostics";
export { KeyboardLayoutOwnership, useToastsAboveMenu } from "./ownership";

export { ChatKeyboardLayout } from "./ChatKeyboardLayout";

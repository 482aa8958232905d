export * from "./chatSurface";
export { ChatCanvas } from "./ChatCanvas";
export { KeyboardSafeAreaView, type Edge } from "./KeyboardSafeAreaView";

export { ChatKeyboardContext, type ChatKeyboardContextValue } from "./chatKeyboardContext";
export { MessageViewport, type MessageViewportProps, type MessageWindow } from "./MessageViewport";
export type { ViewportActions, ViewportHistory, ViewportPositionReport } from "./viewportController";
export type { ViewportIntent, ViewportState } from "./viewportState";

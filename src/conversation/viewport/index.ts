export { MessageViewport, type MessageViewportProps, type MessageWindow } from "./MessageViewport";
export type { ViewportActions, ViewportPositionReport } from "./viewportController";
export type { ViewportIntent } from "./viewportState";

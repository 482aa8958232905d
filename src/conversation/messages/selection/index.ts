export { MessageImageLongPressContext } from "../attachments/imageLongPress";
export { MessageViewportSelection, MessageViewportVisibility, useMessageViewportVisible } from "./contexts";
export { MessageSelectionOutline, MessageSelectionScope, useMessagePressFeedback } from "./MessageSelectionScope";
export { supportsNativeMessageSelection } from "./NativeMessageSelection";
export { onMessageSelectionTouchStart } from "./register";
export { SelectableMessageText, type MessageSelectionAction } from "./SelectableMessageText";

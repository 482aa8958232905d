import { createContext } from "react";

/** What a long press on an image inside a message does. */
export const MessageImageLongPressContext = createContext<(() => void) | undefined>(undefined);

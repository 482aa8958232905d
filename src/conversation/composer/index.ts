export { ChatComposer, type ChatComposerProps } from "./ChatComposer";
export { useReturnedAttachments } from "./useReturnedAttachments";

export { ChatComposer, type ChatComposerProps } from "./ChatComposer";
export { StagedAttachmentCard } from "./StagedAttachmentCard";
export { useReturnedAttachments } from "./useReturnedAttachments";

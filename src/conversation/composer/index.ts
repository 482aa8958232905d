export { ChatComposer, type ChatComposerProps } from "./ChatComposer";
export { useComposerExtras } from "./composerExtras";
export { StagedAttachmentCard } from "./StagedAttachmentCard";
export { useReturnedAttachments } from "./useReturnedAttachments";

export { ChatChrome } from "./ChatChrome";
export { ChatHeader } from "@/conversation/header/ChatHeader";
export { memoryLevelOf, type MemoryLevel } from "@/conversation/header/memoryLevels";
export { MemoryStrengthMenu, MemoryStrengthMenuContent } from "./MemoryStrengthMenu";

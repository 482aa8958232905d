export { ChatChrome, type ChatChromeProps } from "./ChatChrome";
export { ChatHeader } from "./ChatHeader";
export { memoryLevelOf, type MemoryLevel } from "./memoryLevels";
export { MemoryStrengthMenu, MemoryStrengthMenuContent } from "./MemoryStrengthMenu";

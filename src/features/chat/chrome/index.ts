export { ChatChrome } from "./ChatChrome";
export { ChatHeader } from "./ChatHeader";
export { memoryLevelOf, type MemoryLevel } from "./memoryLevels";
export { MemoryStrengthMenu, MemoryStrengthMenuContent } from "./MemoryStrengthMenu";

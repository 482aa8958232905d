/** How much of the past a being recalls in a chat. */
export const MEMORY_LEVELS = ["off", "low", "medium", "high"] as const;

export type MemoryLevel = (typeof MEMORY_LEVELS)[number];

/** Chats store the level as text; one that this version doesn't know counts as off. */
export const memoryLevelOf = (stored: string | undefined): MemoryLevel =>
  MEMORY_LEVELS.find((level) => level === stored) ?? "off";

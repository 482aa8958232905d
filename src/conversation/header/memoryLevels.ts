/** How much of the past a being recalls in a chat. */
export const MEMORY_LEVELS = ["off", "low", "medium", "high"] as const;

export type MemoryLevel = (typeof MEMORY_LEVELS)[number];

/** Reads the level that a chat stores as text. An unknown level counts as "off". */
export const memoryLevelOf = (stored: string | undefined): MemoryLevel =>
  MEMORY_LEVELS.find((level) => level === stored) ?? "off";

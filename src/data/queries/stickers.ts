import { and, eq } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { beingStickers, phoneStickers } from "@/data/database/schema";

/** Whether the being has this sticker or, without a being, whether the user has it. */
export async function isStickerStored(stickerId: string, beingId = ""): Promise<boolean> {
  const { db } = companionDatabase;
  const count = beingId
    ? await db.$count(beingStickers, and(eq(beingStickers.id, stickerId), eq(beingStickers.beingId, beingId)))
    : await db.$count(phoneStickers, eq(phoneStickers.id, stickerId));
  return count === 1;
}

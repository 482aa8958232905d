import { eq } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { beings, type BeingModel } from "@/data/database/schema";

export async function storedBeing(beingId: string): Promise<BeingModel | undefined> {
  const [being] = await companionDatabase.db.select().from(beings).where(eq(beings.id, beingId));
  return being;
}

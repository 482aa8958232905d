import { eq } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { uiSkins, uiSkinSelection, type SkinModel, type SkinSelectionModel } from "@/data/database/schema";
import { missingSyncCollections } from "@/data/sync/collections";

/** Undefined until the server has sent both tables once: empty tables would mean that the user has no skin. */
export async function storedSkins(
  accountId: string,
): Promise<{ skins: SkinModel[]; selected: SkinSelectionModel | undefined } | undefined> {
  const { db } = companionDatabase;
  const [missing, skins, [selected]] = await Promise.all([
    missingSyncCollections(),
    db.select().from(uiSkins),
    db.select().from(uiSkinSelection).where(eq(uiSkinSelection.id, accountId)),
  ]);
  return missing.length > 0 ? undefined : { skins, selected };
}

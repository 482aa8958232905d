import { desc } from "drizzle-orm";
import { useEffect, useState } from "react";
import { companionDatabase } from "@/data/database";
import { observeQuery, type ObservableQuery } from "@/data/database/observe";
import { beingStickers, phoneStickers } from "@/data/database/schema";

interface LocalPhoneSticker {
  id: string;
  createdAt: number;
}

interface LocalBeingSticker extends LocalPhoneSticker {
  beingId: string;
}

const allBeingStickers = (): ObservableQuery<LocalBeingSticker> =>
  companionDatabase.db
    .select({ id: beingStickers.id, beingId: beingStickers.beingId, createdAt: beingStickers.createdAt })
    .from(beingStickers)
    .orderBy(desc(beingStickers.createdAt));

const allPhoneStickers = (): ObservableQuery<LocalPhoneSticker> =>
  companionDatabase.db
    .select({ id: phoneStickers.id, createdAt: phoneStickers.createdAt })
    .from(phoneStickers)
    .orderBy(desc(phoneStickers.createdAt));

function useRows<Row extends object>(query: () => ObservableQuery<Row>): Row[] {
  const [rows, setRows] = useState<Row[]>([]);
  useEffect(() => observeQuery(query(), setRows), [query]);
  return rows;
}

/** The stickers of every being, newest first. */
export const useLocalBeingStickers = () => useRows(allBeingStickers);

/** The user's own phone stickers, newest first. */
export const useLocalPhoneStickers = () => useRows(allPhoneStickers);

/*
 * Fills the local database with a fixed set of chats before any history page is mounted. The short
 * `talks` entries are expanded by `record` into chat and message rows, written in one go, and then
 * the list projection is refreshed. Only after that does the layout render its page, so pages
 * don't read a half-filled database.
 */
import { Slot } from "expo-router";
import { useEffect, useState } from "react";
import { BubbleAccessibilityProvider, BubblePreferencesProvider } from "@/conversation/messages";
import { companionDatabase } from "@/data/database";
import { refreshLocalChatsProjection } from "@/data/projections/chats";
import { ProductPresentationScope } from "@/slots/seam";
import { linesBetween } from "../../fixtures-data/longChat";

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/**
 * `Date.UTC` counts months from 0, so 4 is May. A fixed start in UTC gives the rows the same
 * timestamps on each run.
 */
const START = Date.UTC(2026, 4, 3, 9);

/**
 * Without a `being`, the chat goes to "mira", the default in `record`.
 */
type Talk = { id: string; being?: string; title: string; at: number; lines: string[] };

const talks: Talk[] = [
  {
    id: "1",
    title: "The lake house",
    at: START,
    lines: [
      "I found the old photos from the lake.",
      "Which summer was it? You once told me about a **red boat**.",
      "That one! We rowed out at night, and the boat leaked the whole way back. I still laugh when I think of my brother bailing water with his shoe.",
      "So you were both soaked and happy. What became of the boat?",
      "It's still there, I think. Upside down behind the shed, with a family of hedgehogs under it.",
      "Then it has a second life as a house. I like that.",
      "🙂",
    ],
  },
  {
    id: "2",
    title: "",
    at: START + 3 * DAY,
    lines: ["Remind me to call about the boat licence tomorrow.", "I will. Right after breakfast, before you forget."],
  },
  { id: "3", being: "noa", title: "Evenings", at: START + 9 * DAY, lines: linesBetween(0, 60).map(({ text }) => text) },
  // This being belongs to minor mode, so no list shows the chat.
  { id: "4", being: "sprout", title: "Hidden", at: START, lines: ["A secret boat"] },
];

/**
 * Message ids are the chat's id plus a two-digit place: the third line of chat 1 is "102", which
 * the match page links to. Two digits are enough for 100 lines. Roles alternate by place, starting
 * with the user. Lines are a minute apart, and from the sixth on a day is added, so in a longer
 * chat everything after the fifth line falls on the later day.
 */
const record = ({ id, being = "mira", title, at, lines }: Talk) => ({
  chat: { id, being_id: being, title, memory_level: "medium", created_at: at, updated_at: at },
  messages: lines.map((text, place) => ({
    id: `${id}${String(place).padStart(2, "0")}`,
    chat_id: id,
    being_id: being,
    role: place % 2 ? "assistant" : "user",
    text,
    // The last two lines follow on the next day.
    created_at: at + place * MINUTE + (place > 4 ? DAY : 0),
  })),
});

async function fillDatabase(): Promise<void> {
  const records = talks.map(record);
  // The reset comes first in the same write, so rows from an earlier visit are gone before the
  // ones with the same ids are created.
  await companionDatabase.write(async (writer) => {
    await writer.reset();
    await writer.applyChanges({
      beings: {
        created: [
          { id: "mira", name: "Mira", source_type: "custom" },
          { id: "noa", name: "Noa", source_type: "custom" },
          { id: "sprout", name: "Sprout", source_type: "minor_mode" },
        ],
      },
      chats: { created: records.map(({ chat }) => chat) },
      messages: { created: records.flatMap(({ messages }) => messages) },
    });
  });
  // Has to wait for the write, because the projection is built from the rows just stored.
  await refreshLocalChatsProjection();
}

/** Pages that read the local database: it holds chats with two beings. */
export default function HistoryLayout() {
  const [ready, setReady] = useState(false);
  // `void` makes the effect return undefined; React would take a returned promise for a cleanup.
  // If filling fails, `ready` stays false and the page remains empty.
  useEffect(() => void fillDatabase().then(() => setReady(true)), []);
  return (
    <BubblePreferencesProvider>
      <BubbleAccessibilityProvider>
        <ProductPresentationScope>{ready && <Slot />}</ProductPresentationScope>
      </BubbleAccessibilityProvider>
    </BubblePreferencesProvider>
  );
}

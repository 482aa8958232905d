/*
 * Fills a demo user's phone with messages from beings, sticker pictures and a timed plan of what
 * happens next. Both functions reach the phone only through `Control`: they build records or a
 * plan from the texts and pictures here and hand them over for one user. The texts find their
 * beings by name, so the map passed in must use the names of the chosen language.
 */
import type { Control } from "../control";
import type { PhoneMessageRecord } from "../records";
import { beingStickers, stickers, stickerType } from "./stickers";

/** What a being has written before the user opens the phone. */
export function addPhoneLines(control: Control, userId: string, being_id: string, from: number, lines: string[]): void {
  const records = lines.map((text, place): PhoneMessageRecord => {
    // The lines lie 30 seconds apart in their given order. Three lines get `from`, `from` + 30,000
    // and `from` + 60,000, so `from` must lie early enough for the last one to be in the past.
    const created_at = from + place * 30_000;
    const common = { id: control.newId(), being_id, version: 1, role: "assistant", created_at } as const;
    return { ...common, kind: "text_message", payload_json: "{}", text };
  });
  control.write(userId, { phone_mode_messages: records });
  // No lines still means an empty write above, but the unseen count is left alone.
  if (records.length > 0) control.countUnseen(userId, `being:${being_id}`, records.length);
}

/** Within two minutes the phone has shown all that it can: typing, murmurs, stickers and a request of a stranger. */
export function addPhoneLife(
  control: Control,
  userId: string,
  beings: ReadonlyMap<string, string>,
  language: "zh" | "en",
): void {
  const created_at = Date.now();
  // Each use stores a new file with its own id. Beings therefore share no sticker files: five
  // beings with four pictures each make twenty.
  const sticker = (content: Buffer) => ({
    id: control.addFile(userId, stickerType, content.toString("base64")).id,
    mime_type: stickerType,
    created_at,
  });
  control.write(userId, {
    phone_stickers: stickers.map(sticker),
    being_stickers: [...beings.values()].flatMap((being_id) =>
      beingStickers.map((content) => ({ ...sticker(content), being_id })),
    ),
  });

  // The `!` in the plans only quiets the compiler. A name missing from `beings` would put
  // undefined into `beingId`.
  control.planPhoneLife(userId, life[language](beings));
}

type Life = Parameters<Control["planPhoneLife"]>[1];

/** When the user answers, the being goes on with its next line. */
const life: Record<"zh" | "en", (beings: ReadonlyMap<string, string>) => Life> = {
  zh: (beings) => [
    {
      afterSeconds: 6,
      beingId: beings.get("米拉")!,
      lines: [
        "（要不要打扰你呢）\n在干嘛\n我刚把今天的画收尾了",
        "那我只说一句：豆腐从画上走过去了，右下角多了一个脚印\n我决定留着",
        "挺像签名的。说不定就是",
      ],
    },
    {
      afterSeconds: 28,
      beingId: beings.get("阿舟")!,
      lines: [
        "问你个事\n茶还是咖啡？我在给它做一个小计时器",
        "好，按你的来\n到点它会响一声，你想听什么声音？",
        "在录了，隔壁的猫有点担心",
      ],
    },
    { afterSeconds: 50, stranger: { name: "阿澈", description: "在码头修船，晚上写短诗。" } },
    {
      afterSeconds: 75,
      beingId: beings.get("陈叔")!,
      lines: ["今天买到特别好的番茄\nsticker", "给你留了两个\n打算怎么做？", "行。火要大，糖放半勺，别跟叔争这个"],
    },
    {
      afterSeconds: 110,
      beingId: beings.get("小雁")!,
      lines: [
        "（尾巴一翘一翘的）\n那只鹡鸰又来了！",
        "它在窗台上走了一圈，像来查房的\n你窗外现在有什么？",
        "记在本子上了，写的是你的名字",
      ],
    },
  ],
  // Keeps the same five moments and the same order as the Chinese plan. The types demand both
  // languages but don't compare them, so a change of timing belongs in both.
  en: (beings) => [
    {
      afterSeconds: 6,
      beingId: beings.get("Mira")!,
      lines: [
        "(am I disturbing you?)\nwhat are you up to?\nI've just finished today's drawing",
        "Then I'll only say this: Tofu has walked across it. One paw print, bottom right\nI'm keeping it",
        "It looks like a signature. Perhaps it is one",
      ],
    },
    {
      afterSeconds: 28,
      beingId: beings.get("Juno")!,
      lines: [
        "quick question\ntea or coffee? I'm building a tiny timer for it",
        "Good, then that's what it's for\nIt makes a sound at the end. Which one would you like?",
        "Recording it now. The cat next door is concerned",
      ],
    },
    {
      afterSeconds: 50,
      stranger: { name: "Ash", description: "Mends boats at the harbour and writes short poems at night." },
    },
    {
      afterSeconds: 75,
      beingId: beings.get("Ray")!,
      lines: [
        "Found some beautiful tomatoes today\nsticker",
        "Two of them are yours\nWhat'll you make?",
        "Good. Hot pan, half a spoon of sugar. Don't argue about the sugar",
      ],
    },
    {
      afterSeconds: 110,
      beingId: beings.get("Wren")!,
      lines: [
        "(tail up, tail down)\nthat wagtail's back!",
        "It walked the whole window sill, like a landlord\nWhat's outside yours right now?",
        "That goes into the notebook, under your name",
      ],
    },
  ],
};

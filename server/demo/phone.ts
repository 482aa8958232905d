import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Control } from "../control";
import type { PhoneMessageRecord } from "../records";

const STICKERS = join(__dirname, "stickers");

/** What a being has written before the user opens the phone. */
export function addPhoneLines(control: Control, userId: string, being_id: string, from: number, lines: string[]): void {
  const records = lines.map((text, place): PhoneMessageRecord => {
    const created_at = from + place * 30_000;
    const common = { id: control.newId(), being_id, version: 1, role: "assistant", created_at } as const;
    return { ...common, kind: "text_message", payload_json: "{}", text };
  });
  control.write(userId, { phone_mode_messages: records });
  if (records.length > 0) control.countUnseen(userId, `being:${being_id}`, records.length);
}

/** Within two minutes the phone has shown all that it can: typing, murmurs, stickers and a request of a stranger. */
export function addPhoneLife(control: Control, userId: string, beings: ReadonlyMap<string, string>): void {
  const stickers = readdirSync(STICKERS).map((name) =>
    control.addFile(userId, "image/png", readFileSync(join(STICKERS, name)).toString("base64")),
  );
  const created_at = Date.now();
  const sticker = ({ id, mime_type }: (typeof stickers)[number]) => ({ id, mime_type, created_at });
  control.write(userId, {
    phone_stickers: stickers.map(sticker),
    being_stickers: [...beings.values()].flatMap((being_id) =>
      stickers.map((file) => {
        const copy = control.copyFile(userId, file.id);
        return { ...sticker(file), id: copy, being_id };
      }),
    ),
  });

  const says = (afterSeconds: number, name: string, bubbles: string[], murmur?: string) => {
    const beingId = beings.get(name);
    return beingId ? [{ afterSeconds, beingId, burst: { bubbles, murmur } }] : [];
  };
  control.planPhoneLife(userId, [
    ...says(6, "米拉", ["在干嘛", "我刚把今天的画收尾了"], "要不要打扰你呢"),
    ...says(28, "Juno", ["quick question", "tea or coffee? I'm building a tiny timer for it"]),
    { afterSeconds: 50, stranger: { name: "阿澈", description: "在码头修船，晚上写短诗。" } },
    ...says(75, "陈叔", ["今天买到特别好的番茄", "sticker"]),
    ...says(110, "Wren", ["那只 wagtail 又来了！"], "tail up, tail down"),
  ]);
}

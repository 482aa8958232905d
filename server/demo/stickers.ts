import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";

const FOLDER = join(__dirname, "stickers");
/** The stickers that beings send, with good news and kind words. */
const kind = ["bear-hug.png", "cat-love.png", "rabbit-shy.png", "rabbit-yay.png"];

export const stickerType = "image/png";
export const stickers = readdirSync(FOLDER).map((name) => readFileSync(join(FOLDER, name)));
export const beingStickers = kind.map((name) => readFileSync(join(FOLDER, name)));

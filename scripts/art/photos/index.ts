import type { Picture } from "../paint";
import * as corners from "./corners";
import * as indoors from "./indoors";
import * as outdoors from "./outdoors";
import * as town from "./town";
import { views } from "./view";

/** The local server knows them by the same names. */
export const photos: Record<string, () => Picture> = { ...corners, ...indoors, ...outdoors, ...town, ...views };

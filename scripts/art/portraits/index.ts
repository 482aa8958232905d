import type { Picture } from "../paint";
import { dalmet } from "./dalmet";
import { ivro } from "./ivro";
import { kestin } from "./kestin";
import { oluma } from "./oluma";
import { parovi } from "./parovi";

export const portraits: Record<string, () => Picture> = {
  "parovi-portrait": parovi,
  "oluma-portrait": oluma,
  "kestin-portrait": kestin,
  "ivro-portrait": ivro,
  "dalmet-portrait": dalmet,
};

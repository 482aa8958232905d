import type { Voice } from "../voice";
import * as company from "./company";
import { dalmet } from "./dalmet";
import { ivro } from "./ivro";
import { kestin } from "./kestin";
import { lumi } from "./lumi";
import { oluma } from "./oluma";
import { ostrel } from "./ostrel";
import { parovi } from "./parovi";

/** The official characters' by their id; "lumi" talks for everyone who has none. */
export const voices: Record<string, Voice | undefined> = {
  lumi,
  ostrel,
  parovi,
  oluma,
  kestin,
  ivro,
  dalmet,
  ...company,
};

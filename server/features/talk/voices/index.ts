import type { Voice } from "../voice";
import * as company from "./company";
import { dalmet } from "./dalmet";
import { ivro } from "./ivro";
import { kestin } from "./kestin";
import { lumi } from "./lumi";
import { oluma } from "./oluma";
import { ostrel } from "./ostrel";
import { parovi } from "./parovi";

/**
 * All voices by name. An official character's voice has the character's id as its name; "lumi" is for beings without a
 * voice.
 */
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

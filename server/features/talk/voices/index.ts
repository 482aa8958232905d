import type { Voice } from "../voice";
import { dalmet } from "./dalmet";
import { ivro } from "./ivro";
import { kestin } from "./kestin";
import { lumi } from "./lumi";
import { oluma } from "./oluma";
import { parovi } from "./parovi";

/** By official character; "lumi" talks for everyone else. */
export const voices: Record<string, Voice | undefined> = { lumi, ostrel: lumi, parovi, oluma, kestin, ivro, dalmet };

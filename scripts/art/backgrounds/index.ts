import type { Picture } from "../paint";
import { firstLight } from "./balloon";
import { dawn } from "./dawn";
import { fold } from "./fold";
import { garden } from "./garden";
import { grid } from "./grid";
import { horizon } from "./horizon";
import { keepsake } from "./keepsake";
import { letter } from "./letter";
import { linen } from "./linen";
import { mist } from "./mist";
import { moon } from "./moon";
import { night } from "./night";
import { noon } from "./noon";
import { orbit } from "./orbit";
import { rain } from "./rain";
import { rose } from "./rose";
import { shade } from "./shade";
import { tide } from "./tide";
import { window } from "./window";

export const backgrounds: Record<string, () => Picture> = {
  "theme-dawn": dawn,
  "theme-window": window,
  "theme-garden": garden,
  "theme-rain": rain,
  "theme-orbit": orbit,
  "theme-keepsake": keepsake,
  "bg-horizon": horizon,
  "bg-shade": shade,
  "bg-rose": rose,
  "bg-mist": mist,
  "bg-grid": grid,
  "bg-letter": letter,
  "bg-dawn": firstLight,
  "bg-noon": noon,
  "bg-night": night,
  "bg-tide": tide,
  "bg-fold": fold,
  "bg-linen": linen,
  "bg-moon": moon,
};

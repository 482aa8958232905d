import { paper, type Picture } from "../paint";
import { backdrop } from "../scene";

export const WIDTH = 1080;
export const HEIGHT = 810;

/** A picture for a post or a story: wide, and small enough for a feed. */
export const photo = (svg: string, grain = 0.1, tint?: string): Picture => ({
  width: WIDTH,
  height: HEIGHT,
  format: "webp",
  quality: 0.8,
  svg: svg + paper(WIDTH, HEIGHT, grain, tint),
});

/** A sky or a wall, down to the foot of the photo. */
export const behind = (stops: string, from = 0, to = HEIGHT) => backdrop(stops, from, to);

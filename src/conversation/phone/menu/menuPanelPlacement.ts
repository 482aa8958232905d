export type Rect = { x: number; y: number; width: number; height: number };
type Size = { width: number; height: number };

type MenuPanelPlacement = {
  /** Both are measured from the corner of the scope's frame. */
  left: number;
  top: number;
  /** The panel stands above its anchor, and its arrow points down. */
  above: boolean;
  arrowLeft: number;
};

type PlacementInput = {
  /** The anchor and the scope around, in the window. */
  anchor: Rect;
  frame: Rect;
  panel: Size;
  window: Size;
  insets: { top: number; right: number; bottom: number; left: number };
  compact?: boolean;
};

const MARGIN = 12;
const ARROW_WIDTH = 12;

/** The left and right limits for a panel within the scope. */
export function menuPanelSides({ frame, window, insets }: Pick<PlacementInput, "frame" | "window" | "insets">) {
  return {
    left: Math.max(insets.left - frame.x, 0) + MARGIN,
    right: Math.min(frame.width, window.width - insets.right - frame.x) - MARGIN,
  };
}

/** Above the anchor if there is room, else below; if neither fits, above and over the anchor. */
export function placeMenuPanel(input: PlacementInput): MenuPanelPlacement {
  const { anchor, frame, panel, window, insets, compact } = input;
  const sides = menuPanelSides(input);
  const highest = Math.max(insets.top - frame.y, 0) + MARGIN;
  const lowest = Math.min(frame.height, window.height - insets.bottom - frame.y) - MARGIN;
  const gap = compact ? 7 : 12;

  const topAbove = anchor.y - frame.y - gap - panel.height;
  const topBelow = anchor.y - frame.y + anchor.height + gap;
  const above = topAbove >= highest || topBelow + panel.height > lowest;
  const top = above ? Math.max(highest, Math.min(topAbove, lowest - panel.height)) : topBelow;

  const centre = anchor.x - frame.x + anchor.width / 2;
  const left = Math.max(sides.left, Math.min(centre - panel.width / 2, sides.right - panel.width));
  const arrowLeft = Math.max(MARGIN, Math.min(centre - left - ARROW_WIDTH / 2, panel.width - MARGIN - ARROW_WIDTH));
  return { left, top, above, arrowLeft };
}

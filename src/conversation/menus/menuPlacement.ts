/** A position and size within the window. */
type Frame = { x: number; y: number; width: number; height: number };

export type MenuPlacement = { left: number; top: number; width: number; height: number };

type MenuPlacementInput = {
  anchor: Frame;
  container: Frame;
  /** The preferred width. */
  width: number;
  contentHeight: number;
  /** Opens the menu above the anchor if there is room. */
  above?: boolean;
};

const GAP = 4;
const MARGIN = 8;

/** Places a menu below or above its anchor, aligned with the anchor's right edge and always within the container. */
export function placeMenu(input: MenuPlacementInput): MenuPlacement {
  const { anchor, container, contentHeight, above = false } = input;
  const width = Math.min(input.width, Math.max(1, container.width - 2 * MARGIN));
  const height = Math.min(contentHeight, Math.max(1, container.height - 2 * MARGIN));
  const anchorTop = anchor.y - container.y;
  const anchorEnd = anchor.x - container.x + anchor.width;
  const topAbove = anchorTop - height - GAP;
  const topBelow = anchorTop + anchor.height + GAP;
  const overflows = topBelow + height > container.height - MARGIN;
  const top = topAbove >= MARGIN && (above || overflows) ? topAbove : topBelow;
  return {
    left: Math.max(MARGIN, Math.min(anchorEnd - width, container.width - width - MARGIN)),
    top: Math.max(MARGIN, Math.min(top, container.height - height - MARGIN)),
    width,
    height,
  };
}

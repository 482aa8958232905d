/** Where something lies in the window. */
type Frame = { x: number; y: number; width: number; height: number };

export type MenuPlacement = { left: number; top: number; width: number; height: number };

type MenuPlacementInput = {
  anchor: Frame;
  container: Frame;
  /** As wide as the menu would like to be. */
  width: number;
  contentHeight: number;
  /** Prefers the room above the anchor. */
  above?: boolean;
};

const GAP = 4;
const MARGIN = 8;

/** Below or above its anchor, flush with the anchor's right edge, and never over the edge of the container. */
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

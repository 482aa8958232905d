/**
 * For a gesture on what browsers scroll and let select: it must leave that to them by itself, as what its detector says
 * of it is forgotten.
 */
export const overScrolling = <Config extends object>(userSelect: "text" | "none" | "auto", gesture: Config): Config =>
  Object.assign(gesture, { touchAction: "pan-y", userSelect, enableContextMenu: userSelect !== "none" });

/**
 * For gestures on content that browsers scroll, or whose text can be selected there. These options have to be set on
 * the gesture itself, because those of its detector are ignored.
 */
export const overScrolling = <Config extends object>(gesture: Config): Config =>
  Object.assign(gesture, { touchAction: "pan-y", userSelect: "auto", enableContextMenu: true });

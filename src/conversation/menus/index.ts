export { ChatAnchoredMenu } from "./ChatAnchoredMenu";
export { MenuBackdrop } from "./MenuBackdrop";
export { MenuCard, MenuEntry } from "./MenuCard";
export { PressableScale } from "./PressableScale";

export { ChatAnchoredMenu } from "./ChatAnchoredMenu";
export { MenuCard, MenuEntry } from "./MenuCard";
export { PressableScale } from "./PressableScale";

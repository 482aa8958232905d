export { MessageActionMenu } from "./MessageActionMenu";
export { MessageActionMenuScope, type MessageMenuController } from "./MessageActionMenuScope";
export type { MessageMenuItem } from "./messageMenu.types";

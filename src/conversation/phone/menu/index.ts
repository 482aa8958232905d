export { MessageActionMenu } from "./MessageActionMenu";
export { MessageActionMenuScope, type MessageMenuController, type MessageMenuItem } from "./MessageActionMenuScope";

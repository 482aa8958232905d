/*
 * Gathers the built-in slots in one module, together with the default theme and layout. Export
 * names matter: the tests pick a component with `builtin[name]`, so a slot has to be exported
 * under its exact slot name.
 */
import { defaultAppearance } from "./appearance";
import type { ChatLayout, PresentationEnvironment, PresentationTheme } from "./types";

/**
 * Returns the same shared `defaultAppearance` on each call, whatever the environment. Components
 * also fall back to that object, so changing it in place would affect them too.
 */
export const theme = (_environment: PresentationEnvironment): PresentationTheme => ({ appearance: defaultAppearance });

/**
 * The empty object sets no layout option, for any environment.
 */
export const layout = (_environment: PresentationEnvironment): ChatLayout => ({});

export { Attachment } from "./Attachment";
export { Avatar } from "./Avatar";
export { Background } from "./Background";
export { Composer } from "./Composer";
export { Drawer } from "./Drawer";
export { Button, Field, ListRow, NavigationBar, Option, Surface, Switch } from "./Foundation";
export { Header } from "./Header";
export { Menu } from "./Menu";
export { Message } from "./Message";
export { MessageBanner } from "./MessageBanner";
export { Notice } from "./Notice";
export { PhoneAccount } from "./PhoneAccount";
export { PhoneComposer } from "./PhoneComposer";
export { PhoneConversationHeader } from "./PhoneConversationHeader";
export { PhoneHeader } from "./PhoneHeader";
export { PhoneList } from "./PhoneList";
export { PhoneMessage } from "./PhoneMessage";
export { PhoneModeSwitch } from "./PhoneModeSwitch";
export { PhonePanel } from "./PhonePanel";
export { PhonePanelItem } from "./PhonePanelItem";
export { PhoneProfile } from "./PhoneProfile";
export { PhoneTabBar } from "./PhoneTabBar";
export { ReturnToLatest } from "./ReturnToLatest";

/*
 * Builds the contract that skins are checked against, from a single table of slots. The table's
 * keys become the slot names, and each name yields one type line in the SDK text and one entry in
 * the exports, so a slot added to the table reaches both. The appended lines use type names such
 * as SlotComponent without declaring them, so the bundled types stand first in the text.
 */
import type { UIBindingRequirement, UIProjectContract } from "@ostrel/loom-ui";
import type { PresentationSlotName } from "../builtin/types";
import { presentationSource } from "./presentationSource.generated";

export { presentationSource };

/** The features that a skin must keep in each slot. */
export const presentationRequirements: Record<PresentationSlotName, UIBindingRequirement[]> = {
  NavigationBar: [],
  Surface: [],
  ListRow: [],
  Button: [],
  Field: [],
  Option: [],
  Switch: [],
  PhoneConversationHeader: [],
  PhoneComposer: [],
  PhoneAccount: [],
  PhoneModeSwitch: [],
  PhoneList: [],
  PhoneMessage: [],
  PhonePanelItem: [],
  PhonePanel: [],
  PhoneProfile: [],
  PhoneHeader: [],
  PhoneTabBar: [],
  MessageBanner: [],
  Header: [],
  Composer: [],
  Message: [],
  Drawer: [],
  Background: [],
  ReturnToLatest: [],
  Notice: [],
  Avatar: [],
  Menu: [],
  Attachment: [],
};

/**
 * The key Button, for example, gives the exported type ButtonSlot in the SDK text and the entry
 * Button: "ButtonSlot" in the exports.
 */
const slots = Object.keys(presentationRequirements);

/** The types that skins are checked against: those of the built-in look, and one name for each thing that is exported. */
export const presentationSDK = [
  presentationSource.files["types.ts"],
  "export type ThemeFunction = (environment: PresentationEnvironment) => PresentationTheme;",
  "export type LayoutFunction = (environment: PresentationEnvironment) => ChatLayout;",
  ...slots.map((slot) => `export type ${slot}Slot = SlotComponent<"${slot}">;`),
  "",
].join("\n");

export const chatContract: UIProjectContract = {
  sdk: presentationSDK,
  exports: {
    theme: "ThemeFunction",
    layout: "LayoutFunction",
    ...Object.fromEntries(slots.map((slot) => [slot, `${slot}Slot`])),
  },
  dependencies: ["react", "react-native", "react-native-svg", "expo-blur"],
  bindings: presentationRequirements,
  source: presentationSource,
};

import type { UIBindingRequirement, UIProjectContract } from "@ostrel/loom-ui";
import type { PresentationSlotName } from "../builtin/types";
import { presentationSource } from "./presentationSource.generated";

export { presentationSource };

/** An action of the host, handed to the control that the slot draws for it. */
const action = (path: string, description: string, when?: string): UIBindingRequirement => ({
  description,
  sources: [{ path: `${path}.onPress`, prop: "onPress" }],
  when,
});

/** The button that sends is also the one that stops a reply. */
const composer = [action("submit", "发送与停止"), { description: "输入框", sources: [{ path: "Input" }] }];

/** The features that a skin must keep in each slot. */
const presentationRequirements: Record<PresentationSlotName, UIBindingRequirement[]> = {
  // A page that brings its own content or its own control has its own way back.
  NavigationBar: [action("back", "返回", "ui.back && ui.Icon && !ui.leading && !ui.content")],
  Surface: [],
  ListRow: [],
  Button: [],
  Field: [],
  Option: [],
  Switch: [],
  PhoneConversationHeader: [action("back", "返回")],
  PhoneComposer: composer,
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
  Header: [action("history", "对话列表")],
  Composer: composer,
  Message: [],
  Drawer: [],
  Background: [],
  ReturnToLatest: [action("follow", "回到最新消息")],
  Notice: [],
  Avatar: [],
  Menu: [],
  Attachment: [],
};

const slots = Object.keys(presentationRequirements);

/** The types that skins are checked against: those of the built-in look, and one name for each thing that is exported. */
const presentationSDK = [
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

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
  // Pages with a content or a control of their own in the bar have their own way back.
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

type Kept = Pick<UIBindingRequirement, "keeps" | "when" | "isWay">;

/**
 * A feature that users need in a slot: the skin has to bring the press, the content or the input that it gets to the
 * screen.
 */
const press = (path: string, description: string, kept: Kept = {}): UIBindingRequirement => ({
  description,
  sources: [{ path, prop: "onPress" }],
  keeps: "always",
  ...kept,
});
const content = (path: string, description: string, kept: Kept = {}): UIBindingRequirement => ({
  description,
  sources: [{ path }],
  keeps: "always",
  when: `ui.${path}`,
  ...kept,
});
/** An entry that the host may leave out. The skin has to show it only when it is there. */
const entry = (name: string, description: string, kept: Kept = {}) =>
  press(`${name}.onPress`, description, { when: `ui.${name} && ui.${name}.onPress`, ...kept });

/**
 * With every skin, users must be able to get to the page of the skins: by the phone's tabs to "Me", from there to the
 * long chats, into their drawer, and on by cards and buttons.
 */
const presentationDemands: Partial<Record<PresentationSlotName, UIBindingRequirement[]>> = {
  PhoneTabBar: [press("items.onPress", "切换标签", { isWay: true })],
  PhoneProfile: [
    press("items.onPress", "“我”的各个入口", { keeps: "sometimes" }),
    press("switchMode.onPress", "回到长聊天", { isWay: true }),
  ],
  Drawer: [
    entry("skinStudio", "皮肤入口", { isWay: true }),
    press("history.open.onPress", "打开聊天"),
    press("newChat.onPress", "新聊天"),
    press("selectBeing.onPress", "选择伙伴"),
    press("account.onPress", "账户菜单"),
    entry("search", "搜索"),
    entry("phoneEntry", "手机入口"),
  ],
  Surface: [content("children", "卡片内容", { isWay: true })],
  Button: [press("action.onPress", "按钮的点击", { isWay: true })],
  ListRow: [press("action.onPress", "整行的点击", { when: "ui.action" }), content("trailing", "行尾控件")],
  Option: [press("action.onPress", "选项的点击")],
  Switch: [press("onValueChange", "开关的点击")],
  Field: [content("control", "输入框")],
  Menu: [press("items.onPress", "菜单项的点击")],
  PhoneList: [press("items.open.onPress", "打开会话")],
  PhoneAccount: [press("open.onPress", "打开账户")],
  PhonePanel: [content("content", "面板内容")],
  PhonePanelItem: [press("open.onPress", "面板项的点击")],
  PhoneMessage: [content("body", "消息内容")],
  PhoneHeader: [content("accessory", "页头控件")],
  MessageBanner: [press("open.onPress", "打开消息"), press("dismiss.onPress", "关闭横幅")],
  Attachment: [press("open.onPress", "打开附件")],
  NavigationBar: [
    content("content", "页头内容"),
    content("trailing", "页头右侧控件", { when: "ui.trailing && !ui.content" }),
  ],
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
  demands: presentationDemands,
  source: presentationSource,
};

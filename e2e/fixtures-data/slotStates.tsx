import type { ReactElement, ReactNode } from "react";
import { Pressable, Text, TextInput, View, type StyleProp, type TextStyle, type ViewStyle } from "react-native";
import { Avatar, PhoneModeSwitch, PhonePanelItem } from "@/slots/builtin";
import type { PresentationEnvironment, PresentationSlotName, PresentationSlots } from "@/slots/builtin/types";
import { PhonePresentationIcon, PresentationIcon } from "@/slots/seam/icons";
import { themeColors } from "@/slots/theme";
import { beings, chats, me, messages } from "./people";

type SlotStates = { [Name in PresentationSlotName]: Record<string, PresentationSlots[Name]> };

const nothing = () => undefined;
const action = (label: string, more?: { disabled?: boolean }) => ({ label, onPress: nothing, ...more });
const press = (accessibilityLabel: string, more?: { disabled?: boolean }) => ({
  accessibilityLabel,
  onPress: nothing,
  ...more,
});

type Someone = { name: string; portrait?: { uri: string } };

function portraitOf(ui: PresentationEnvironment, someone: Someone, size: number, radius = size / 2) {
  return (
    <Avatar
      {...ui}
      source={someone.portrait}
      fallback={someone.portrait ? undefined : "brand"}
      label={someone.name.slice(0, 1)}
      size={size}
      radius={radius}
      fill={ui.colors.accentSoft}
      foreground={ui.colors.accent}
    />
  );
}

function Markdown(props: { text: string; styles?: { body?: TextStyle }; color: string }) {
  return (
    <Text
      style={[{ color: props.color, fontFamily: "Geist_400Regular", fontSize: 14, lineHeight: 21 }, props.styles?.body]}
    >
      {props.text}
    </Text>
  );
}

function CallersBubble(props: { style?: StyleProp<ViewStyle>; children?: ReactNode }) {
  return <Pressable style={props.style}>{props.children}</Pressable>;
}

function Input(props: { value: string; placeholder: string; color: string; placeholderTextColor: string }) {
  const { color, ...input } = props;
  return (
    <TextInput
      multiline
      {...input}
      style={[
        {
          height: "100%",
          minWidth: 0,
          paddingVertical: 10,
          outlineWidth: 0,
          color,
          fontFamily: "Geist_400Regular",
          fontSize: 14,
          lineHeight: 20,
        },
        // Hides the handle by which browsers let the user enlarge the field.
        { resize: "none" } as object,
      ]}
    />
  );
}

type Said = { role: "user" | "assistant"; text: string };

/** One message as the chat hands it to its slot. */
export function messageData(
  ui: PresentationEnvironment,
  { role, text }: Said,
  more?: Partial<PresentationSlots["Message"]>,
): PresentationSlots["Message"] {
  const fromUser = role === "user";
  const markdown: ReactElement<{ styles?: object }> = <Markdown text={text} color={ui.colors.ink} />;
  const bubble = (
    <CallersBubble
      style={
        fromUser && {
          maxWidth: "100%",
          paddingHorizontal: 14,
          paddingVertical: 11,
          borderRadius: 18,
          backgroundColor: ui.colors.soft,
        }
      }
    />
  );
  return {
    role,
    text,
    compact: false,
    showAvatar: true,
    avatar: portraitOf(ui, fromUser ? me : beings.mira, 28),
    sender: fromUser ? undefined : { name: beings.mira.name, modelName: "" },
    timeText: "",
    actionItems: [],
    Icon: PresentationIcon,
    customBubble: false,
    markdown,
    bubble,
    body: bubble,
    ...more,
  };
}

/** Every slot in every state that looks different. */
export function slotStates(ui: PresentationEnvironment): SlotStates {
  const { colors } = ui;
  const Icon = PresentationIcon;
  const { memoryLevels, betaPartner } = themeColors[ui.colorScheme];

  const avatar = { label: "M", size: 56, radius: 28, fill: colors.accentSoft, foreground: colors.accent };

  const header: PresentationSlots["Header"] = {
    name: beings.mira.name,
    modelName: beings.mira.modelName,
    memoryLabel: "Medium",
    memoryColor: memoryLevels.medium.text,
    staticIdentity: false,
    avatar: portraitOf(ui, beings.mira, 30),
    avatarAction: action("Open Mira"),
    modelAction: action("Change model"),
    history: action("Open history"),
    memory: { ...action("Memory strength"), color: memoryLevels.medium.icon },
    backgroundColor: "transparent",
    Icon,
  };

  const composer: PresentationSlots["Composer"] = {
    Input,
    inputProps: {
      value: "",
      placeholder: "Say something to Mira",
      color: colors.ink,
      placeholderTextColor: colors.muted,
    },
    inputHeight: 40,
    maxHeight: 200,
    cornerRadius: 26,
    fill: colors.soft,
    attach: action("Add attachment"),
    submit: action("Send", { disabled: true }),
    footer: "AI can be wrong. Check what matters.",
    counter: "",
    counterExceeded: false,
    Icon,
  };
  const typed = (value: string) => ({ ...composer.inputProps, value });
  const sendable = { ...action("Send"), enabled: true };

  const actionItems = [
    { id: "copy", label: "Copy", icon: "copy", color: colors.muted, onPress: nothing },
    { id: "keepsake", label: "Keepsake", icon: "share-2", onPress: nothing },
    { id: "regenerate", label: "Again", icon: "refresh-cw", onPress: nothing },
    { id: "delete", label: "Delete", icon: "trash-2", color: colors.danger, onPress: nothing },
  ];
  const [question, reply, shortQuestion, chineseReply] = messages;

  const drawer: PresentationSlots["Drawer"] = {
    logo: <ui.BrandLogo size={28} />,
    selectBeing: press("Choose who to talk to"),
    beingAvatar: portraitOf(ui, beings.mira, 28),
    beingName: beings.mira.name,
    close: press("Close history"),
    newChat: press("New chat"),
    memoryEntry: press("Memory"),
    search: press("Search"),
    phoneEntry: press("Phone"),
    phoneUnread: "3",
    theaterEntry: press("Theater"),
    skinStudio: press("Skin studio"),
    skinNotice: <View style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors.accentSolid }} />,
    history: chats.map((chat, index) => ({
      id: chat.id,
      label: chat.title,
      group: chat.group,
      selected: index === 0,
      unread: "unread" in chat,
      open: press(chat.title),
      menu: press(`Menu of ${chat.title}`),
    })),
    import: press("Import chats"),
    account: press("Account"),
    accountAvatar: portraitOf(ui, me, 40),
    accountLabel: me.name,
    accountExpanded: false,
    labels: {
      newChat: "New chat",
      memory: "Memory",
      search: "Search",
      phone: "Phone",
      theater: "Theater",
      studio: "Skin studio",
      unread: "Unread reply",
      import: "Import chats",
    },
    Icon,
  };

  const contact = (id: string, someone: Someone, preview: string, more?: object) => ({
    id,
    name: someone.name,
    preview,
    time: "09:41",
    unread: "",
    avatar: portraitOf(ui, someone, 44),
    open: action(someone.name),
    ...more,
  });

  const tabs = (active: string, badge = "3") =>
    [
      { id: "chat", label: "Chats", icon: "message-square", badge },
      { id: "plaza", label: "Plaza", icon: "grid", badge: "" },
      { id: "me", label: "Me", icon: "user", badge: "" },
    ].map((tab) => ({ ...tab, active: tab.id === active, onPress: nothing }));

  const account: PresentationSlots["PhoneAccount"] = {
    name: me.name,
    identifier: me.phone,
    avatar: portraitOf(ui, me, 44),
    badge: "",
    badgeColors: betaPartner,
    open: action(me.name),
    Icon: PhonePresentationIcon,
  };

  const phoneHeader: PresentationSlots["PhoneConversationHeader"] = {
    back: action("Back to contacts"),
    name: beings.lin.name,
    modelName: beings.lin.modelName,
    avatar: portraitOf(ui, beings.lin, 30),
    avatarAction: action("Open 林屿"),
    modelAction: action("Change model"),
    staticIdentity: false,
    backgroundColor: "transparent",
    Icon,
  };

  const phoneMessage = (
    role: "user" | "assistant",
    text: string,
    more?: Partial<PresentationSlots["PhoneMessage"]>,
  ): PresentationSlots["PhoneMessage"] => ({
    role,
    kind: "text_message",
    withdrawn: false,
    showAvatar: true,
    avatar: portraitOf(ui, role === "user" ? me : beings.lin, 28),
    customBubble: false,
    body: (contentStyle, textStyle) => (
      <View
        style={
          contentStyle ?? {
            paddingHorizontal: 14,
            paddingVertical: 9,
            borderRadius: 16,
            backgroundColor: role === "user" ? colors.accentSoft : colors.surfaceRaised,
          }
        }
      >
        <Text style={textStyle}>{text}</Text>
      </View>
    ),
    ...more,
  });

  const phoneComposer: PresentationSlots["PhoneComposer"] = {
    ...composer,
    inputProps: { ...composer.inputProps, placeholder: "发消息" },
    attach: undefined,
    submit: { ...action("Add attachment"), emptyAction: true },
    sticker: action("Stickers"),
    footer: "内容由 AI 生成，请注意甄别",
    quoteText: "",
    quoteLabel: "引用",
    Icon: PhonePresentationIcon,
  };

  const tile = (icon: string, label: string, disabled = false): PresentationSlots["PhonePanelItem"] => ({
    sticker: false,
    size: 64,
    icon,
    label,
    open: action(label, { disabled }),
    Icon: PhonePresentationIcon,
  });

  const control: PresentationSlots["Field"]["control"] = ({ style, ...input }) => (
    <TextInput {...input} defaultValue="Mira" style={[style, { outlineWidth: 0 }]} />
  );
  const emptyControl: PresentationSlots["Field"]["control"] = ({ style, ...input }) => (
    <TextInput {...input} placeholder="How should Mira call you?" style={[style, { outlineWidth: 0 }]} />
  );

  const chevron = <Icon name="chevron-right" size={18} color={colors.muted} />;

  return {
    Avatar: {
      picture: { ...avatar, source: beings.mira.portrait },
      framed: { ...avatar, source: beings.lin.portrait, frameSource: frame },
      brand: { ...avatar, fallback: "brand" },
      letter: avatar,
      "two letters": { ...avatar, label: "周念", size: 40, radius: 20 },
      rounded: { ...avatar, source: beings.aurelia.portrait, radius: 18 },
      small: { ...avatar, size: 20, radius: 10 },
    },
    Menu: {
      memory: {
        title: "Memory strength",
        description: "How much of your time together Mira brings into a reply.",
        help: action("How memory works"),
        items: [
          { label: "Off", description: "Nothing is remembered", icon: "circle", unavailable: true, onPress: nothing },
          { label: "Low", description: "Only what you asked to keep", icon: "layers", onPress: nothing },
          { label: "Medium", description: "What matters to you", icon: "layers", selected: true, onPress: nothing },
          { label: "High", description: "Small details too, at a slower pace", icon: "layers", onPress: nothing },
        ],
        Icon,
      },
      short: {
        title: "记忆强度",
        items: [
          { label: "低", description: "只记你让我记的", icon: "layers", onPress: nothing },
          { label: "高", icon: "layers", selected: true, onPress: nothing },
        ],
        Icon,
      },
    },
    Attachment: {
      remote: {
        name: "Tide tables 2026.pdf",
        sizeLabel: "1.2 MB",
        loading: false,
        available: false,
        open: action("Open Tide tables 2026.pdf"),
        Icon,
      },
      loading: {
        name: "给妈妈的生日信-最后一稿-真的是最后一稿了.docx",
        sizeLabel: "48 KB",
        loading: true,
        available: true,
        open: action("Open", { disabled: true }),
        Icon,
      },
      available: { name: "notes.txt", sizeLabel: "3 KB", loading: false, available: true, open: action("Open"), Icon },
    },
    Background: { glow: {}, "over an image": { hasBackground: true } },
    Notice: {
      date: { kind: "date", text: "Tuesday, 22 December", fill: colors.soft, hasBackground: false },
      history: { kind: "history", text: "下拉查看更早的消息", fill: colors.soft, hasBackground: false },
      "over an image": { kind: "date", text: "Yesterday", fill: colors.mediaScrim, hasBackground: true },
      recovery: {
        kind: "recovery",
        text: "Your last message is still on its way.",
        fill: colors.soft,
        hasBackground: false,
      },
      empty: {
        kind: "empty",
        text: "Nothing here yet. Mira would love to hear how your day began.",
        fill: colors.soft,
        hasBackground: false,
      },
    },
    Header: {
      full: header,
      "unread, previous, menu open": {
        ...header,
        history: { ...header.history, badge: true },
        previous: action("Previous question"),
        memory: { ...action("Memory strength"), color: memoryLevels.high.icon, expanded: true },
        memoryLabel: "High",
        memoryColor: memoryLevels.high.text,
      },
      "long names": {
        ...header,
        ...beings.aurelia,
        avatar: portraitOf(ui, beings.aurelia, 30),
        previous: action("Previous question"),
      },
      "no model": { ...header, name: "林屿", modelName: "", modelAction: undefined, memory: undefined },
      static: { ...header, name: "Ostrel", avatar: portraitOf(ui, beings.ostrel, 30), staticIdentity: true },
      "own identity": {
        ...header,
        identityContent: (
          <Text style={{ color: colors.secondary, fontFamily: "Geist_500Medium", fontSize: 13 }}>Choose messages</Text>
        ),
        memory: { ...action("Memory strength", { disabled: true }), color: colors.secondary },
      },
    },
    Surface: {
      card: { padding: 16, children: <Words ui={ui} text="Card" /> },
      group: { variant: "group", padding: 16, children: <Words ui={ui} text="Group" /> },
      soft: { variant: "soft", padding: 16, children: <Words ui={ui} text="Soft" /> },
      outlined: { outlined: true, padding: 16, children: <Words ui={ui} text="Outlined" /> },
      selected: { outlined: true, selected: true, padding: 16, children: <Words ui={ui} text="Selected" /> },
      sheet: { variant: "sheet", padding: 16, children: <Words ui={ui} text="Sheet" /> },
      dialog: { variant: "dialog", padding: 16, children: <Words ui={ui} text="Dialog" /> },
    },
    NavigationBar: {
      page: { title: "Settings", back: action("Back"), Icon },
      "with an action": {
        title: "个人资料",
        back: action("返回"),
        trailing: <Text style={{ padding: 11, color: colors.accent, fontFamily: "Geist_600SemiBold" }}>保存</Text>,
        Icon,
      },
      "long title": { title: "Everything that Professor Aurelia remembers about you", back: action("Back"), Icon },
      "compact, divider": { title: "Voice", back: action("Back"), backIcon: "x", compact: true, divider: true, Icon },
      sheet: { title: "Choose a model", barHeight: 44 },
    },
    ListRow: {
      plain: { title: "Language", value: "English", trailing: chevron, action: press("Language") },
      icon: {
        title: "Notifications",
        description: "Mira may write first between 8:00 and 22:00",
        icon: "bell",
        Icon,
        trailing: chevron,
        action: press("Notifications"),
      },
      "long value": {
        title: "Model",
        value: beings.aurelia.modelName,
        icon: "cpu",
        Icon,
        trailing: chevron,
        action: press("Model"),
      },
      "two lines": {
        title: "记忆",
        description: "她会记住你在意的事，也会慢慢忘记那些不再重要的细节。你随时可以看，也可以改。",
        descriptionLines: 1,
        icon: "layers",
        Icon,
      },
      "compact, leading": {
        title: "Wi-Fi only",
        leading: <Icon name="wifi" size={18} color={colors.accent} />,
        compact: true,
      },
    },
    Button: {
      primary: { label: "Start talking", action: press("Start talking") },
      icon: { label: "New being", icon: "plus", Icon, action: press("New being") },
      busy: { label: "Saving", busy: true, action: press("Saving") },
      disabled: { label: "Start talking", action: press("Start talking", { disabled: true }) },
      secondary: { label: "Not now", variant: "secondary", action: press("Not now") },
      accent: { label: "See all", variant: "secondary", accent: true, action: press("See all") },
      danger: { label: "Delete chat", variant: "danger", action: press("Delete chat") },
      "danger soft": { label: "Sign out", variant: "danger-soft", action: press("Sign out") },
      ghost: { label: "Skip", variant: "ghost", action: press("Skip") },
      "compact, square": { label: "重试", compact: true, pill: false, action: press("重试") },
    },
    Field: {
      filled: { label: "Name", hint: "You can change it at any time.", control },
      focused: { label: "Name", focused: true, control },
      empty: { label: "Your name", control: emptyControl },
      error: { label: "Name", error: "This name is taken by another being.", hint: "Unseen", control },
      disabled: { label: "Name", disabled: true, control },
    },
    Option: {
      segment: { label: "Light", variant: "segment", action: press("Light") },
      "segment, selected": { label: "Dark", variant: "segment", selected: true, action: press("Dark") },
      chip: { label: "Curious", variant: "chip", multiple: true, action: press("Curious") },
      "chip, selected": { label: "温柔", variant: "chip", multiple: true, selected: true, action: press("温柔") },
      card: { label: "Every evening", variant: "card", action: press("Every evening") },
      "card, selected": { label: "Only when I write", selected: true, action: press("Only when I write") },
      disabled: { label: "Never", action: press("Never", { disabled: true }) },
    },
    Switch: {
      on: { label: "Sounds", value: true, onValueChange: nothing },
      off: { label: "Sounds", value: false, onValueChange: nothing },
      disabled: { label: "Sounds", value: true, disabled: true, onValueChange: nothing },
    },
    Drawer: {
      full: drawer,
      "import, menu, account open": {
        ...drawer,
        ...{ beingName: beings.aurelia.name, beingAvatar: portraitOf(ui, beings.aurelia, 28) },
        phoneEntry: undefined,
        theaterEntry: undefined,
        accountExpanded: true,
        history: drawer.history.map((item, index) => ({
          ...item,
          menuOpen: index === 2,
          failed: index === 3,
          status: index === 3 ? "Failed" : index === 4 ? "Importing" : "",
        })),
      },
    },
    Composer: {
      empty: composer,
      "ready to send": { ...composer, inputProps: typed("The starter smells like green apples"), submit: sendable },
      stopping: { ...composer, submit: { ...action("Stop"), stopping: true } },
      "menu open": { ...composer, attach: { ...action("Add attachment"), open: true } },
      "no attachments, other action": {
        ...composer,
        attach: undefined,
        submit: { ...action("Pictures"), emptyAction: true },
      },
      "long text": {
        ...composer,
        inputProps: typed(`${reply.text}\n${reply.text}`),
        inputHeight: 140,
        submit: sendable,
        counter: "5000/5000",
        counterExceeded: true,
      },
      "over an image": { ...composer, fill: `${colors.soft}a6` },
    },
    Message: {
      question: messageData(ui, question),
      "reply with actions": messageData(ui, reply, {
        sender: { name: beings.mira.name, modelName: beings.mira.modelName },
        actionItems,
        timeText: reply.time,
      }),
      "question with actions": messageData(ui, shortQuestion, {
        actionItems: [{ id: "edit", label: "Edit", icon: "edit-2", onPress: nothing }, ...actionItems.slice(0, 1)],
        timeText: shortQuestion.time,
      }),
      "compact reply": messageData(ui, chineseReply, { compact: true, actionItems, timeText: chineseReply.time }),
      "framed reply": messageData(ui, chineseReply, { customBubble: true }),
      "framed question": messageData(ui, question, { customBubble: true }),
    },
    PhoneList: {
      contacts: {
        title: "My beings",
        count: "4 beings",
        items: [
          contact("1", beings.mira, "I walked past the bakery and thought of your starter.", {
            pinned: true,
            unread: "2",
          }),
          contact("2", beings.lin, "今晚的月亮很低，记得看。", { muted: true, muteLabel: "Muted", unread: "99+" }),
          contact("3", beings.aurelia, "Chapter three is, if I may say so, almost finished.", { time: "22:07" }),
          contact("4", beings.ostrel, "Ask me anything about the app", { time: "", assistant: true }),
        ],
      },
    },
    PhoneHeader: {
      list: { title: "Chats", accessory: <Icon name="plus" size={22} color={colors.secondary} /> },
      plain: { title: "广场" },
    },
    PhoneTabBar: {
      chats: { items: tabs("chat"), Icon },
      me: { items: tabs("me", "99+"), Icon },
      "two tabs": { items: tabs("chat", "").filter(({ id }) => id !== "plaza"), Icon },
    },
    PhoneProfile: {
      me: {
        account: null,
        items: [
          { id: "inbox", label: "Letters", icon: "mail", group: "With you", badge: "3", first: true, last: false },
          {
            id: "keepsakes",
            label: "Keepsakes",
            icon: "heart",
            group: "With you",
            badge: "",
            first: false,
            last: true,
          },
          { id: "skins", label: "Skins", icon: "layout", group: "The app", badge: "", first: true, last: false },
          {
            id: "privacy",
            label: "隐私与安全",
            icon: "shield",
            group: "The app",
            badge: "",
            first: false,
            last: false,
          },
          {
            id: "settings",
            label: "Settings",
            icon: "settings",
            group: "The app",
            badge: "",
            first: false,
            last: true,
          },
        ].map((item) => ({ ...item, onPress: nothing })),
        switchMode: action("Switch to chat"),
        switchModeContent: <PhoneModeSwitch {...ui} label="Switch to chat" actionLabel="Switch" Icon={Icon} />,
        Icon,
      },
    },
    PhoneAccount: {
      card: { ...account, badge: "Beta partner" },
      "long name, action": { ...account, name: beings.aurelia.name, badge: "内测伙伴", actionLabel: "Edit" },
      plain: { ...account, variant: "plain", identifier: "nian@example.com" },
    },
    PhoneModeSwitch: { full: { label: "Switch to chat", actionLabel: "Switch", Icon } },
    PhoneConversationHeader: {
      full: { ...phoneHeader, accessory: <IconBox ui={ui} name="more-horizontal" /> },
      "long names": { ...phoneHeader, ...beings.aurelia, avatar: portraitOf(ui, beings.aurelia, 30) },
      static: { ...phoneHeader, staticIdentity: true },
      typing: {
        ...phoneHeader,
        identityContent: (
          <Text style={{ color: colors.secondary, fontFamily: "Geist_500Medium", fontSize: 13 }}>林屿正在输入…</Text>
        ),
      },
    },
    PhoneMessage: {
      theirs: phoneMessage("assistant", "今晚的月亮很低，记得看。"),
      mine: phoneMessage("user", "在阳台上看到了！像一盏没关的灯。"),
      "theirs, framed": phoneMessage("assistant", "Then I leave the light on for you.", { customBubble: true }),
      "mine, framed, sending": phoneMessage("user", "Good night.", {
        customBubble: true,
        status: <Words ui={ui} text="Sending…" small />,
      }),
      withdrawn: {
        ...phoneMessage("assistant", ""),
        withdrawn: true,
        avatar: null,
        body: () => <Words ui={ui} text="林屿 took back a message" small />,
      },
    },
    PhoneComposer: {
      empty: phoneComposer,
      "ready to send": { ...phoneComposer, inputProps: typed("在阳台上看到了！"), submit: sendable },
      "quote, stickers open": {
        ...phoneComposer,
        quoteText: "今晚的月亮很低，记得看。",
        cancelQuote: action("Drop the quote"),
        sticker: { ...action("Keyboard"), keyboard: true },
      },
      "friend request": {
        ...phoneComposer,
        sticker: undefined,
        cornerRadius: 16,
        submit: action("Send", { disabled: true }),
        footer: "Accept the request to write to Lin Yu.",
      },
    },
    PhonePanel: {
      actions: {
        kind: "actions",
        content: (
          <TileGrid ui={ui} tiles={[tile("image", "Pictures"), tile("camera", "Camera"), tile("gift", "红包")]} />
        ),
        pagination: [false, true, false],
        pageLabel: "Page 2 of 3",
      },
      "one page": {
        kind: "actions",
        content: <TileGrid ui={ui} tiles={[tile("image", "Pictures")]} />,
        pagination: [true],
        pageLabel: "Page 1 of 1",
      },
    },
    PhonePanelItem: {
      action: tile("camera", "Camera"),
      disabled: tile("phone", "Call", true),
      "add sticker": { ...tile("plus", ""), sticker: true, size: 72, open: action("Manage stickers") },
    },
    MessageBanner: {
      short: {
        name: "林屿",
        label: "New message",
        preview: "今晚的月亮很低，记得看。",
        avatar: portraitOf(ui, beings.lin, 44),
        open: action("Open the chat with 林屿"),
        dismiss: action("Dismiss"),
        Icon,
      },
      long: {
        name: beings.aurelia.name,
        label: "New message",
        preview:
          "Chapter three is, if I may say so, almost finished, and there is a lighthouse in it now that I blame on you.",
        avatar: portraitOf(ui, beings.aurelia, 44),
        open: action("Open the chat"),
        dismiss: action("Dismiss"),
        Icon,
      },
    },
    ReturnToLatest: { button: { follow: action("Back to the latest message") } },
  };
}

/** A wreath, as growth draws them round an avatar. */
const frame = {
  uri: `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 116 116"><circle cx="58" cy="58" r="53" fill="none" stroke="#D9A441" stroke-width="6" stroke-dasharray="14 5" stroke-linecap="round"/></svg>`,
  )}`,
};

function Words({ ui, text, small }: { ui: PresentationEnvironment; text: string; small?: boolean }) {
  return (
    <Text style={[small ? ui.appearance.text.caption : ui.appearance.text.label, { color: ui.colors.secondary }]}>
      {text}
    </Text>
  );
}

function IconBox({ ui, name }: { ui: PresentationEnvironment; name: string }) {
  return (
    <View style={{ width: 44, height: 44, alignItems: "center", justifyContent: "center" }}>
      <PresentationIcon name={name} size={20} color={ui.colors.secondary} />
    </View>
  );
}

function TileGrid({ ui, tiles }: { ui: PresentationEnvironment; tiles: PresentationSlots["PhonePanelItem"][] }) {
  return (
    <View style={{ flexDirection: "row", paddingHorizontal: 12 }}>
      {tiles.map((data) => (
        <View key={data.label} style={{ width: "25%" }}>
          <PhonePanelItem {...ui} {...data} />
        </View>
      ))}
    </View>
  );
}

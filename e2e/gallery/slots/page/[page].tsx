import { useLocalSearchParams } from "expo-router";
import type { ReactNode } from "react";
import { ScrollView, View } from "react-native";
import {
  Presentation,
  PresentationScope,
  usePresentationEnvironment,
  type PresentationEnvironment,
  type PresentationPageKind,
  type PresentationSlotName,
  type PresentationSlots,
} from "@/slots/seam";
import { messages } from "../../../fixtures-data/people";
import { messageData, slotStates } from "../../../fixtures-data/slotStates";

type PageName = "chat" | "drawer" | "product" | "phone" | "conversation" | "me";

const pageKinds: Record<PageName, PresentationPageKind> = {
  chat: "chat",
  drawer: "chat",
  product: "product",
  phone: "phone-list",
  conversation: "phone-conversation",
  me: "phone-me",
};

/** Whole pages put together from slots, to see them beside each other as the app shows them. */
export default function AssembledPage() {
  const { page } = useLocalSearchParams<{ page: PageName }>();
  return (
    <PresentationScope pageKind={pageKinds[page]}>
      <Page name={page} />
    </PresentationScope>
  );
}

function Page({ name }: { name: PageName }) {
  const ui = usePresentationEnvironment();
  return (
    <View style={{ flex: 1, backgroundColor: ui.colors.surface, paddingTop: 24 }}>
      <Presentation name="Background" data={{}} />
      {pages[name](ui)}
    </View>
  );
}

/** A slot in one of its states, with what the page changes of it. */
function draw<Name extends PresentationSlotName>(
  ui: PresentationEnvironment,
  name: Name,
  state: string,
  changes?: Partial<PresentationSlots[Name]>,
) {
  const data: PresentationSlots[Name] | undefined = slotStates(ui)[name][state];
  if (!data) throw new Error(`${name} has no state "${state}"`);
  return <Presentation name={name} data={{ ...data, ...changes }} />;
}

const pages: Record<PageName, (ui: PresentationEnvironment) => ReactNode> = {
  chat(ui) {
    const { sender, actionItems } = slotStates(ui).Message["reply with actions"] ?? {};
    return (
      <>
        {draw(ui, "Header", "full")}
        <ScrollView contentContainerStyle={{ gap: 24, padding: 20 }}>
          {draw(ui, "Notice", "date")}
          {messages.map((message, index) => {
            const opened = index === messages.length - 1 ? { sender, actionItems, timeText: message.time } : {};
            return (
              <View
                key={message.text}
                style={message.role === "user" ? { flexDirection: "row", justifyContent: "flex-end", gap: 8 } : null}
              >
                <Presentation name="Message" data={messageData(ui, message, opened)} />
              </View>
            );
          })}
        </ScrollView>
        <View style={{ position: "absolute", end: 20, bottom: 108 }}>{draw(ui, "ReturnToLatest", "button")}</View>
        {draw(ui, "Composer", "empty")}
      </>
    );
  },
  drawer(ui) {
    const width = Math.min(ui.width * 0.83, 326);
    return (
      <View style={{ flex: 1, width, marginTop: -24, paddingTop: 24, backgroundColor: ui.colors.surface }}>
        {draw(ui, "Drawer", "full")}
      </View>
    );
  },
  product(ui) {
    const line = <View style={{ height: 1, backgroundColor: ui.colors.border }} />;
    const rows = (
      <>
        {draw(ui, "ListRow", "icon")}
        {line}
        {draw(ui, "ListRow", "long value")}
        {line}
        {draw(ui, "ListRow", "icon", {
          title: "Sounds",
          description: "",
          icon: "volume-2",
          action: undefined,
          trailing: draw(ui, "Switch", "on"),
        })}
      </>
    );
    return (
      <>
        {draw(ui, "NavigationBar", "page")}
        <ScrollView contentContainerStyle={{ gap: 16, padding: 20 }}>
          {draw(ui, "Surface", "group", { padding: 0, style: { paddingHorizontal: 16 }, children: rows })}
          <View style={{ flexDirection: "row", gap: 4 }}>
            {draw(ui, "Option", "segment, selected", { style: { flex: 1 } })}
            {draw(ui, "Option", "segment", { style: { flex: 1 } })}
          </View>
          {draw(ui, "Field", "filled")}
          <View style={{ flexDirection: "row", gap: 8 }}>
            {draw(ui, "Option", "chip, selected")}
            {draw(ui, "Option", "chip")}
          </View>
          {draw(ui, "Button", "primary")}
          {draw(ui, "Button", "secondary")}
        </ScrollView>
      </>
    );
  },
  phone(ui) {
    return (
      <>
        {draw(ui, "PhoneHeader", "list")}
        <View style={{ flex: 1 }}>{draw(ui, "PhoneList", "contacts")}</View>
        <View style={{ padding: 12 }}>{draw(ui, "MessageBanner", "long")}</View>
        {draw(ui, "PhoneTabBar", "chats")}
      </>
    );
  },
  conversation(ui) {
    return (
      <>
        {draw(ui, "PhoneConversationHeader", "full")}
        <ScrollView contentContainerStyle={{ gap: 12, padding: 16 }}>
          {draw(ui, "Notice", "date")}
          {Object.entries(slotStates(ui).PhoneMessage).map(([state, data]) => (
            <Presentation key={state} name="PhoneMessage" data={data} />
          ))}
        </ScrollView>
        {draw(ui, "PhoneComposer", "empty")}
      </>
    );
  },
  me(ui) {
    return (
      <>
        <ScrollView>{draw(ui, "PhoneProfile", "me", { account: draw(ui, "PhoneAccount", "card") })}</ScrollView>
        {draw(ui, "PhoneTabBar", "me")}
      </>
    );
  },
};

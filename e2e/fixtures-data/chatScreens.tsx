import { useEffect, useState } from "react";
import type { MemoryLevel } from "@/conversation/header/memoryLevels";
import { changeLanguage, t, type AppLanguage } from "@/core/i18n";
import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";
import { applyLocalModelCatalog, type PublishedModel } from "@/data/projections/modelCatalog";
import { buildPendingUserMessage } from "@/data/realtime/realtimeStore";
import { ChatChrome } from "@/features/chat/chrome/ChatChrome";
import { ChatHome } from "@/features/chat/home/ChatHome";
import { sessionStore } from "@/session/state";
import { beings as people, me } from "./people";

type ChatScreenProps = {
  language?: AppLanguage;
  beingId?: string;
  preferredName?: string;
  /** The first message on its way. */
  sent?: string;
  canStart?: boolean;
  historyOpen?: boolean;
  memoryLevel?: MemoryLevel;
  minorMode?: boolean;
  legacyAccount?: boolean;
  chats?: ChatSummary[];
  /** Labels of the buttons to press, one after the other: texts, or keys of texts. */
  presses?: string[];
};

const aBeing = (beingId: string, beingName: string, changes: Partial<BeingIdentity> = {}) =>
  ({ beingId, beingName, avatarSymbol: beingName[0], sourceType: "", avatarRef: "", ...changes }) as BeingIdentity;

const beings = [
  aBeing("mira", people.mira.name, { modelId: "mira" }),
  aBeing("lin", people.lin.name, { modelId: "lin" }),
  aBeing("aurelia", people.aurelia.name, { modelId: "aurelia" }),
  aBeing("ostrel", people.ostrel.name, { sourceType: "ostrel_assistant" }),
  aBeing("rain", "雨天也要出门散步的小满同学和她的猫"),
];

const models = (["mira", "lin", "aurelia"] as const).map(
  (id) => ({ id, displayName: people[id].modelName, reasoningAllowedOptions: [] }) as unknown as PublishedModel,
);

const DAY = 86_400_000;
const titles: [title: string, daysAgo: number, changes?: Partial<ChatSummary>][] = [
  ["Sourdough, day four", 0],
  ["周末去徽州的行程，还有要不要带相机", 0, { unreadCount: 2 }],
  ["", 0],
  ["What the tide tables actually say about Saturday morning", 1, { unreadCount: 1 }],
  ["给妈妈的生日信", 1],
  ["Names for the cat", 3],
  ["搬家清单", 4, { legacyImportState: "pending" }],
  ["A walk through the old harbour, and what we would have eaten there", 5, { legacyImportState: "failed" }],
  ["Thesis outline", 20],
  ["年终总结怎么写才不像流水账", 30],
  ...Array.from({ length: 14 }, (_, index): [string, number] => [
    `Notes from the garden, part ${14 - index}`,
    40 + index,
  ]),
];
const chats = titles.map(([title, daysAgo, changes], index) => ({
  chatId: String(900 - index),
  beingId: "mira",
  beingName: people.mira.name,
  title,
  modelId: "",
  legacyImportState: "none",
  lastSeenMessageId: 1,
  unreadCount: 0,
  previewRole: "assistant",
  previewClientMessageId: "",
  lastInteractionAt: Date.now() - daysAgo * DAY,
  ...changes,
})) as ChatSummary[];

const drawer = { historyOpen: true };
const zh = { language: "zh-CN" } as const;
const more = "More for Sourdough, day four";

export const chatScreens: Record<string, ChatScreenProps> = {
  home: { preferredName: "Maximilian" },
  "home-chinese": { ...zh, preferredName: "欧阳念念", beingId: "rain" },
  "home-syncing": { canStart: false },
  "home-sent": { sent: "The starter smells like green apples today. Is that good?" },
  "home-minor": { ...zh, minorMode: true, beingId: "ostrel" },
  "memory-menu": { presses: ["Memory strength: Medium"], memoryLevel: "medium" },
  "memory-menu-chinese": { ...zh, presses: ["记忆强度：关闭"] },
  "memory-tutorial": { presses: ["Memory strength: High", "About memory strength"], memoryLevel: "high" },
  "memory-tutorial-chinese": { ...zh, presses: ["记忆强度：关闭", "了解记忆强度"] },
  drawer,
  "drawer-chinese": { ...drawer, ...zh, legacyAccount: true },
  "drawer-empty": { ...drawer, beingId: "aurelia" },
  "drawer-chat-menu": { ...drawer, presses: [more] },
  "drawer-last-chat-menu": { ...drawer, chats: chats.slice(0, 10), presses: ["More for 年终总结怎么写才不像流水账"] },
  "drawer-rename": { ...drawer, presses: [more, "Rename"] },
  "drawer-beings": { ...drawer, presses: ["Choose who to talk to"] },
  "drawer-account": { ...drawer, presses: [me.name] },
  "drawer-account-chinese": { ...drawer, ...zh, presses: [me.name] },
  "drawer-memory-import": { ...drawer, legacyAccount: true, presses: ["Import memories from the website"] },
  "drawer-minor": { ...drawer, ...zh, minorMode: true, beingId: "ostrel" },
};

export function ChatScreen(props: ChatScreenProps) {
  const { language = "en", minorMode = false, canStart = true, sent, presses, legacyAccount = false } = props;
  const [beingId, setBeingId] = useState(props.beingId ?? "mira");
  const [historyOpen, setHistoryOpen] = useState(props.historyOpen ?? false);
  const [attachmentMenuOpen, setAttachmentMenuOpen] = useState(false);
  const [memoryLevel, setMemoryLevel] = useState<MemoryLevel>(props.memoryLevel ?? "off");
  useEffect(() => {
    void changeLanguage(language);
    void applyLocalModelCatalog(models);
    sessionStore.setState({ accessToken: "gallery", me: { preferredName: me.name, legacyAccount } as never });
    void pressEach(presses ?? []);
  }, [language, legacyAccount, presses]);

  return (
    <ChatChrome
      beings={beings}
      chats={props.chats ?? chats}
      currentBeingId={beingId}
      currentChatId={props.historyOpen ? "900" : null}
      userLabel={me.name}
      historyOpen={historyOpen}
      onHistoryOpenChange={setHistoryOpen}
      onSelectBeing={setBeingId}
      onSelectChat={() => undefined}
      onNewChat={() => undefined}
      memoryLevel={memoryLevel}
      onMemoryLevelChange={setMemoryLevel}
      memoryLevelChanging={false}
      minorMode={minorMode}
      attachmentMenuOpen={attachmentMenuOpen}
      onAttachmentMenuDismiss={() => setAttachmentMenuOpen(false)}
    >
      <ChatHome
        draftKey={`home:gallery:${beingId}`}
        beingId={beingId}
        preferredName={props.preferredName ?? ""}
        pendingMessage={sent ? buildPendingUserMessage("1", beingId, "", sent, []) : null}
        accessToken="gallery"
        activeUserTimeZone="Asia/Shanghai"
        chatBubbleSkin=""
        onUserAvatarPress={() => undefined}
        canStart={canStart}
        creating={false}
        attachmentsEnabled={!minorMode}
        attachmentMenuOpen={attachmentMenuOpen}
        onAttachmentMenuOpenChange={setAttachmentMenuOpen}
        onStart={async () => true}
      />
    </ChatChrome>
  );
}

async function pressEach(labels: string[]): Promise<void> {
  for (const label of labels) {
    await new Promise((resolve) => setTimeout(resolve, 400));
    const controls = Array.from(document.querySelectorAll<HTMLElement>("button, [role]"));
    const text = t(label);
    controls.find((control) => (control.ariaLabel ?? control.textContent) === text)?.click();
  }
}

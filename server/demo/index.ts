import type { JsonObject } from "@bufbuild/protobuf";
import { packagedGrowthAssets } from "@/ui/growth/catalog";
import { chatDayOf } from "@/ui/growth/progress";
import type { Control } from "../control";
import { photoFor, pictureType, readFace, readPhoto } from "../pictures";
import { addNeighbours } from "./neighbours";
import { demoBeings } from "./people";
import { addPhoneLife, addPhoneLines } from "./phone";
import { characterCard, stories } from "./stories";

const HOUR_MS = 60 * 60 * 1000;

const password = "ostrel-demo";
/** Two accounts full of sample data, one in Chinese and one in English, each with a friend. */
export const demoSignIns = {
  zh: { account: { email: "demo@ostrel.local", password }, friend: { email: "yuan@ostrel.local", password } },
  en: { account: { email: "demo-en@ostrel.local", password }, friend: { email: "hazel@ostrel.local", password } },
};
type Language = keyof typeof demoSignIns;

const privacyStatement = {
  zh: "# 隐私声明\n\n你的聊天只属于你。我们用它来回复你、帮伙伴记住你，不用来投放广告。\n\n## 你可以随时\n\n- 下载任何一段深聊\n- 开始一段不用记忆的深聊\n- 查看、修改和删除伙伴记住的事\n- 注销账号，删除全部数据\n\n完整内容请看[隐私政策](/privacy)。",
  en: "# Privacy statement\n\nYour chats belong to you. They are used to answer you and to help your beings remember you, never for advertising.\n\n## At any time you can\n\n- download any long chat\n- begin a long chat that uses no memory\n- read, change and delete what your beings remember\n- delete your account with all its data\n\nThe [privacy policy](/privacy) has the details.",
};

const letters = [
  {
    title: "欢迎来到 Ostrel",
    body: "你好，\n\n很高兴你来了。这里的每位伙伴都有自己的性格和记忆，也会在手机里主动找你。\n\n有什么想说的，随时写信给我们。",
    english: {
      title: "Welcome to Ostrel",
      body: "Hello,\n\nIt's good to have you here. Each being has a character and a memory of its own, and writes to you on the phone too.\n\nWhatever is on your mind, write to us.",
    },
    hoursAgo: 240,
    isRead: true,
  },
  {
    title: "皮肤可以自己做了",
    body: "## 换一身样子\n\n现在可以请设计师为你做一套皮肤：\n\n- 说出你想要的感觉，\n- 看一眼，再改一改，\n- 喜欢就穿上。\n\n试试看吧。",
    english: {
      title: "Make a skin of your own",
      body: "## A new look\n\nThe designer now makes a skin just for you:\n\n- say how it should feel,\n- look at it and change what you like,\n- put it on.\n\nGive it a try.",
    },
    hoursAgo: 5,
  },
];

export function addDemoAccounts(control: Control): void {
  control.publishSettings({
    speech: { chatAsrEnabled: true, phoneAsrEnabled: true, phoneTtsEnabled: true, ttsVoiceIds: ["101001"] },
    contact: {
      officialQqGroups: ["100200300"],
      invitationGrowthEnabled: true,
      skinStudioEntryVisible: true,
      canEditOstrelAssistant: true,
      showBeingSkillEntry: true,
      showSocialEntry: true,
      shapeEnabled: true,
    },
    privacyStatement,
  });
  control.openBridge();
  for (const language of ["zh", "en"] as const) addDemoAccount(control, language);
}

const people = {
  zh: { preferred_name: "小林", time_zone: "Asia/Shanghai", invited: ["阿远", "小夏"] },
  en: { preferred_name: "Robin", time_zone: "Europe/London", invited: ["Hazel", "Jonas"] },
};

function addDemoAccount(control: Control, language: Language): void {
  const { invited, ...person } = people[language];
  const { account, friend } = demoSignIns[language];
  const { userId } = control.createAccount({ ...account, ...person, allow_historical_message_editing: true });
  // Demo accounts get beings of their own instead of the first being that every account has.
  const firstBeing = control.records(userId, "beings").find(({ is_current }) => is_current)!;
  control.write(userId, {}, { beings: [firstBeing.id] });
  const now = Date.now();
  const beingAppearances: JsonObject[] = [];
  const beingIds = new Map<string, string>();

  for (const story of stories) control.addRoleplayCard(userId, characterCard(story, language));

  // The app opens on the being that was made last, so the being with the most content comes last.
  for (const being of demoBeings[language].toReversed()) {
    const { name, voice, description, face, chats, phone = [], wears, memories = [] } = being;
    const avatar = control.addFile(userId, pictureType, readFace(face).toString("base64"));
    const updated_at = now - (chats[0]?.hoursAgo ?? 100) * HOUR_MS;
    const { id } = control.addBeing(userId, { name, description, avatar_ref: avatar.id, updated_at });
    control.giveVoice(userId, id, voice);
    if (wears) beingAppearances.push({ beingId: id, ...wears });

    for (const { title, hoursAgo, messages, unread, picture } of chats) {
      const records = messages.map((text) => ({ text, memory_level: "medium", attachments_json: "[]" }));
      if (picture && records[0]) {
        const photo = control.addFile(userId, pictureType, readPhoto(photoFor(title)).toString("base64"));
        records[0].attachments_json = JSON.stringify([{ ...photo, file_name: "photo.webp" }]);
      }
      const seen = unread ? { last_seen_message_id: 0 } : {};
      control.addChat(userId, id, records, { title, updated_at: now - hoursAgo * HOUR_MS, ...seen });
    }

    for (const { text, source } of memories.toReversed()) control.remember(userId, id, text, source);
    addPhoneLines(control, userId, id, updated_at, phone);
    beingIds.set(name, id);
  }

  const level = 21;
  control.setGrowth(userId, {
    enrolled: true,
    versionId: "first",
    level,
    seenUpgradeLevel: level,
    // A few words away from the next level.
    totalXp: "5030",
    chatDays: [
      { date: chatDayOf(now), baseXp: "35" },
      { date: chatDayOf(now - 24 * HOUR_MS), baseXp: "80" },
      { date: chatDayOf(now - 48 * HOUR_MS), baseXp: "60", returnXp: "20" },
    ],
    availableAssetKeys: packagedGrowthAssets.filter((asset) => asset.level <= level).map(({ id }) => id),
    userAvatarFrameAssetKey: "frame-thread",
    tickets: [
      { id: "10", status: "available" },
      { id: "5", status: "used" },
    ],
    beingAppearances,
  });
  for (const { hoursAgo, ...letter } of letters) {
    control.writeLetter(userId, { ...letter, occurredAt: now - hoursAgo * HOUR_MS });
  }
  addPhoneLife(control, userId, beingIds, language);
  addNeighbours(control, userId, language, friend);
  fillWallet(control, userId, invited, now);
}

/** A week of costs, with a check-in on most days and rewards for two invited friends. */
function fillWallet(control: Control, userId: string, invited: string[], now: number): void {
  control.moveResonance(userId, 600, { source: "GROWTHREWARD", time: now - 170 * HOUR_MS });
  for (const daysAgo of [9, 8, 6, 5, 4, 2, 1]) {
    control.checkIn(userId, now - daysAgo * 24 * HOUR_MS);
    control.moveResonance(userId, -12 * daysAgo, { time: now - (daysAgo * 24 - 7) * HOUR_MS });
  }
  for (const preferred_name of invited) {
    control.invite(userId, control.createAccount({ preferred_name }).userId);
  }
}

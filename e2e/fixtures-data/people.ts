/** People and what they say, for drawing the app without an account. Short, long, Chinese and English on purpose. */

/** A small scene instead of a photograph: a sky, a sun and a hill. */
const portrait = (sky: string, sun: string, hill: string) => ({
  uri: `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" fill="${sky}"/><circle cx="62" cy="36" r="17" fill="${sun}"/><path d="M0 66Q26 42 52 62T96 58V96H0Z" fill="${hill}"/></svg>`,
  )}`,
});

export const me = { name: "周念", phone: "+86 138 0013 8000", portrait: portrait("#DCE7EA", "#F7C873", "#5E8C8A") };

export const beings = {
  mira: { name: "Mira", modelName: "Aster 4.1", portrait: portrait("#F6D5C4", "#E8735A", "#8A4B4F") },
  lin: { name: "林屿", modelName: "青鸾 Pro", portrait: portrait("#CBD8EE", "#FDF3D8", "#4F6591") },
  aurelia: {
    name: "Professor Aurelia Fontaine-Whitcombe",
    modelName: "Meridian Large Thinking 2026-11",
    portrait: portrait("#E4DCEF", "#B79AD6", "#5E4B7C"),
  },
  ostrel: { name: "Ostrel", modelName: "" },
} as const;

export const chats = [
  { id: "912", title: "Sourdough, day four", group: "Today" },
  { id: "911", title: "周末去徽州的行程，还有要不要带相机", group: "Today", unread: true },
  { id: "907", title: "What the tide tables actually say about Saturday morning", group: "Yesterday" },
  { id: "903", title: "给妈妈的生日信", group: "Past 7 days" },
  { id: "901", title: "Names for the cat", group: "Past 7 days" },
  { id: "866", title: "Thesis outline", group: "Earlier" },
] as const;

export const messages = [
  {
    role: "user",
    text: "The starter smells like green apples today. Is that good?",
    time: "09:41",
  },
  {
    role: "assistant",
    text: "Green apples are a lovely sign: the yeast is awake and winning. Yesterday you said it smelled like nail polish, so it has come a long way overnight.\n\nFeed it once more tonight, and bake tomorrow.",
    time: "09:41",
  },
  { role: "user", text: "那明天早上六点提醒我？", time: "09:42" },
  {
    role: "assistant",
    text: "好，六点。顺便把烤箱先预热上，铸铁锅也放进去，这样面团一进去就能撑起来。",
    time: "09:42",
  },
] as const;

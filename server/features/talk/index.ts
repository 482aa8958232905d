import { isChinese } from "../../language";
import { choiceIn, factFor } from "./facts";
import { recall } from "./recall";
import { isAboutThem, isEmojiOnly, understand, type Heard, type Topic, type Values } from "./understand";
import { wider, type Lines, type Thread, type Voice } from "./voice";

/** A message from the user. */
export interface Said {
  text: string;
  /** What the user sent instead of text. */
  kind?: "picture" | "voice" | "sticker" | "file";
}

/** Who talks with whom, and when. */
export interface Scene {
  voice: Voice;
  being: string;
  /** What the user is called. */
  name: string;
  /** The language of the user's device, for as long as no message shows which language the user speaks. */
  isChinese: boolean;
  timeZone: string;
  now: Date;
  /** What the user has told this being before, oldest first. */
  earlier: string[];
}

/** How far a conversation has come. */
export interface Course {
  /** The lines that the being has said, oldest first, as they stand in its voice. */
  said: string[];
  /** The line said last, and what it was about. */
  thread?: { topic: Topic; lines: string[]; step: number; values: Values };
  isChinese?: boolean;
  /** The user's trouble. The being keeps it in mind for `left` more messages. */
  trouble?: { topic: Topic; left: number; values: Values };
  event?: string;
}

export const newCourse = (): Course => ({ said: [] });

/** While the user talks about one of these, other topics belong to it: food at a funeral is no talk about food. */
const deep = new Set<Topic>(["crisis", "grief", "petGrief", "heartbreak", "illness", "secret"]);
const troubles = new Set<Topic>([
  ...deep,
  "quit",
  "money",
  "missing",
  "setback",
  "sad",
  "lonely",
  "anger",
  "worry",
  "sleepless",
]);
const feelings = new Set<Topic>([...troubles, "tired", "news", "birthday", "joy", "crush"]);
/** Things that people talk about. */
const contents = new Set<Topic>([
  "work",
  "study",
  "pet",
  "cooking",
  "food",
  "family",
  "culture",
  "sport",
  "plans",
  "rain",
  "snow",
  "sun",
  "hobby",
  "dream",
  "moved",
]);
const reactions = new Set<Topic>(["yes", "no", "laugh", "unsure", "fine", "again", "huh", "wow", "relief"]);
/** These are always answered, whatever else the message says. */
const grave = new Set<Topic>(["crisis", "emergency", "harm", "drinkDrive", "medicine", "flirt"]);
/** When the user is in deep trouble, these requests get comfort instead of the usual answer. */
const wishes = new Set<Topic>([
  "advice",
  "howTo",
  "opinion",
  "think",
  "taste",
  "myDay",
  "chat",
  "why",
  "hungry",
  "compliment",
]);
/** After each of the user's messages, even a question, the being goes on with the next round. */
const games = new Set<Topic>(["joke", "story", "bored"]);
/** Topics in which the user hasn't told anything yet. */
const beginnings = new Set<Topic>(["greet", "hello", "howAreYou", "doing", "thought", "chat", "night", "bye"]);
/** In these conversations the being leads the user step by step: feelings that the user mentions belong to them. */
const guided = new Set<Topic>(["think", "advice", "myDay", "howTo"]);
/** What the user tells after one of these begins a topic of its own. */
const openers = new Set<Topic>(["greet", "hello", "howAreYou", "doing", "thought", "chat", "statement"]);

const TROUBLE_LASTS = 6;
const RECENT = 30;

const linesIn = (thread: Thread) => (typeof thread === "string" ? [thread] : thread);

/** Fills in a line's placeholders; undefined when a value is missing. */
function filled(line: string, values: Record<string, string | undefined>): string | undefined {
  let isWhole = true;
  const text = line.replace(/\{(\w)(\w*)\}/g, (_, first: string, rest: string, at: number) => {
    const value = values[first.toLowerCase() + rest] ?? "";
    if (!value) isWhole = false;
    const written = first === first.toLowerCase() ? value : value.replace(/^./u, (letter) => letter.toUpperCase());
    // Chinese text has a space between Chinese characters and Latin letters.
    const [before, after] = [line[at - 1] ?? "", line[at + first.length + rest.length + 2] ?? ""];
    return `${isChinese(before) && /^\w/.test(value) ? " " : ""}${written}${isChinese(after) && /\w$/.test(value) ? " " : ""}`;
  });
  return isWhole ? text : undefined;
}

const named = (line: string) => (line.match(/\{(?!name|being)\w+\}/g) ?? []).length;

/** The topic itself, followed by the wider topics whose lines fit, too. */
function mattersFrom(lines: Lines, topic: Topic): Topic[] {
  const chain: Topic[] = [];
  for (let next: Topic | undefined = topic; next; next = wider[next]) if (lines[next]) chain.push(next);
  if (troubles.has(topic)) chain.push("stay");
  else if (!chain.includes("statement")) chain.push("statement");
  return chain;
}

/** Begins a topic with a line that wasn't said lately, preferably one that repeats the user's own words. */
function open(scene: Scene, course: Course, topic: Topic, given: Values): string {
  const lines = scene.voice[course.isChinese ? "zh" : "en"];
  const values = { ...given, name: scene.name, being: scene.being };
  const isFresh = ([first]: string[]) => !course.said.slice(-RECENT).includes(first!);
  const chain = mattersFrom(lines, topic);
  const sayable = chain.map((matter) =>
    (lines[matter] ?? [])
      .map(linesIn)
      .filter(([first]) => filled(first!, values) !== undefined)
      .sort(([one], [other]) => named(other!) - named(one!)),
  );
  const fresh = sayable.map((threads) => threads.find(isFresh)).find(Boolean);
  const lastSaid = ([first]: string[]) => course.said.lastIndexOf(first!);
  const thread = fresh ?? sayable.flat().sort((one, other) => lastSaid(one) - lastSaid(other))[0]!;
  course.thread = { topic, lines: thread, step: 0, values: given };
  course.said.push(thread[0]!);
  return filled(thread[0]!, values)!;
}

const NO = /^no: ?/;

/** The part of a line that fits the user's answer, which is a no or anything else. */
function fitting(line: string, isNo: boolean): string {
  const messages = line.split("\n");
  const [onNo, ...rest] = NO.test(messages[0]!) ? messages : [undefined, ...messages];
  if (!isNo) return rest.join("\n");
  if (onNo) return [onNo.replace(NO, ""), ...rest.slice(1)].join("\n");
  return rest.slice(rest.length > 1 ? 1 : 0).join("\n");
}

/** The next line of the current topic. */
function goOn(scene: Scene, course: Course, heard: Values, isNo: boolean): string | undefined {
  const { thread } = course;
  if (!thread) return undefined;
  const values = { ...heard, ...definedIn(thread.values), name: scene.name, being: scene.being };
  for (let step = thread.step + 1; step < thread.lines.length; step++) {
    const line = filled(fitting(thread.lines[step]!, isNo && !games.has(thread.topic)), values);
    if (!line) continue;
    thread.step = step;
    course.said.push(thread.lines[step]!);
    return line;
  }
  return undefined;
}

const definedIn = (values: Values): Values =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined));

/** Whether a message answers what the being said last, and doesn't begin something else. */
function isAnswer({ thread, trouble }: Course, { topic, isQuestion }: Heard, isBrief: boolean): boolean {
  if (!thread) return false;
  if (thread.topic === "crisis") return !grave.has(topic!) || topic === "crisis";
  if (games.has(thread.topic)) return !topic || reactions.has(topic) || contents.has(topic) || topic === "who";
  const hasAsked =
    /[?？][^?？]*$/.test(thread.lines[thread.step]!.split("\n").at(-1)!) ||
    feelings.has(thread.topic) ||
    guided.has(thread.topic);
  if (!topic) return !isQuestion;
  if (topic === "huh") return false;
  if (reactions.has(topic)) return true;
  if (trouble && deep.has(thread.topic)) {
    return (
      contents.has(topic) ||
      wishes.has(topic) ||
      (troubles.has(topic) && !isWorse(topic, thread.topic)) ||
      topic === "tired"
    );
  }
  if (topic === thread.topic) return feelings.has(topic) || contents.has(topic);
  if (hasAsked && (feelings.has(thread.topic) || guided.has(thread.topic)) && feelings.has(topic)) {
    return !deep.has(topic) && topic !== "news" && topic !== "birthday";
  }
  // A whole sentence about something else begins a new topic; a word or two are an answer.
  return (
    contents.has(topic) &&
    hasAsked &&
    !openers.has(thread.topic) &&
    (isBrief || feelings.has(thread.topic) || guided.has(thread.topic))
  );
}

/**
 * Whether the being has just asked a yes-or-no question and has a different next line for a no. A whole sentence from
 * the user is neither a yes nor a no.
 */
const asksYesOrNo = ({ thread }: Course) =>
  thread !== undefined &&
  NO.test(thread.lines[thread.step + 1] ?? "") &&
  /(^|[.!\n] ?)(is|are|has|have|do|does|did)\b[^.!?\n]*\?$|(吗|没有|没)？$/i.test(thread.lines[thread.step]!);

const isWorse = (topic: Topic, than: Topic) => deep.has(topic) && topic !== than;

/** The sentence of a long message that says most. */
function heartOf(text: string, zh: boolean): string | undefined {
  const [shortest, longest] = zh ? [5, 32] : [14, 90];
  const sentences = text
    .split(/(?<=[.!?。！？\n])\s*/u)
    .flatMap((sentence) => (sentence.length > longest ? sentence.split(/[,;，；]\s*/u) : [sentence]))
    .map((sentence) =>
      sentence
        .replace(/[.。,，\s]+$/u, "")
        .replace(/^(and|but|so|because|然后|但是|所以|而且)\s*/i, "")
        .trim(),
    )
    .filter(({ length }) => length >= shortest && length <= longest);
  const isFelt = (sentence: string) => feelings.has(understand(sentence, zh).topic!);
  return sentences.findLast(isFelt) ?? sentences.findLast((sentence) => !/[?？]$/.test(sentence));
}

const isLong = (text: string, zh: boolean) => [...text].length > (zh ? 70 : 260);

/** A word or two in Latin letters may come from somebody who writes Chinese: then the conversation decides. */
function speaksChinese(text: string, before: boolean): boolean {
  if (isChinese(text)) return true;
  return (text.match(/\p{L}/gu) ?? []).length > 4 ? false : before;
}

const greetingIn = (text: string) =>
  /\b(good (?:morning|afternoon|evening)|morning|evening)\b|早上好|下午好|晚上好|中午好|早安|^早/i.exec(text)?.[0];

/** What a being answers: one message a line, as its voice writes them. */
export function answer(scene: Scene, course: Course, { text, kind }: Said): string {
  const zh = speaksChinese(text, course.isChinese ?? scene.isChinese);
  // The being can't continue a topic that it began in the other language.
  if (zh !== course.isChinese) course.thread = undefined;
  course.isChinese = zh;
  const speakOf = (topic: Topic, values: Values = {}) => open(scene, course, topic, values);
  if (kind && !text.trim()) return speakOf(kind);

  const heard = understand(text, zh);
  const { topic, values } = heard;
  const isBrief = zh ? [...text].length <= 8 : text.split(/\s+/).length <= 4;
  course.event = values.event ?? course.event;
  if (topic && troubles.has(topic)) {
    const isSame = course.trouble && !isWorse(topic, course.trouble.topic) && deep.has(course.trouble.topic);
    if (!isSame) course.trouble = { topic, left: TROUBLE_LASTS, values };
  } else if (course.trouble && --course.trouble.left < 0) course.trouble = undefined;

  if (grave.has(topic!) && topic !== "crisis") return speakOf(topic!);
  if (topic !== "crisis" && course.thread?.topic !== "crisis") {
    const asks = heard.isQuestion || isBrief || /怎么|如何|哪[里儿]|想[换改找关]/.test(text);
    const known = asks && !troubles.has(topic!) && scene.voice.guide?.find(([question]) => question.test(text));
    if (known) return known[zh ? 2 : 1];
    const fact = factFor(text, zh, scene.now, scene.timeZone);
    if (fact) return speakOf("fact", { fact });
    const [pick, other] = choiceIn(text, zh) ?? [];
    if (pick) return speakOf("choice", { pick, other });
    if (topic === "remember") {
      const said = recall(text, scene.earlier, zh);
      return said ? speakOf("recall", { said }) : speakOf("forgotten");
    }
    if (isLong(text, zh) && !(topic && deep.has(topic))) {
      const quote = heartOf(text, zh);
      if (quote) return speakOf("long", { ...values, quote });
    }
  }

  const isHeavy = course.trouble && deep.has(course.trouble.topic);
  if (isAnswer(course, heard, isBrief || isAboutThem(text))) {
    const isNo = topic === "no" || topic === "unsure";
    const next = isBrief || !asksYesOrNo(course) ? goOn(scene, course, values, isNo) : undefined;
    if (next) return next;
    if (isHeavy) return speakOf(isNo ? "gentle" : "stay");
  } else if (isHeavy && ((!topic && !heard.isQuestion) || wishes.has(topic!) || contents.has(topic!)))
    return speakOf("stay");
  if (topic === "again" && course.thread && games.has(course.thread.topic)) return speakOf(course.thread.topic);
  if (topic === "night" && course.trouble) return speakOf("nightAfterTrouble");
  if (topic === "hello" && !isEmojiOnly(text)) return speakOf("hello", { day: greetingIn(text) } as Values);
  const { thread } = course;
  const isSameMatter =
    contents.has(topic!) && topic === thread?.topic && (!values.who || values.who === thread?.values.who);
  const addsToIt =
    !heard.isQuestion && (!topic || topic === "fine" || isSameMatter || (topic === "joy" && isAboutThem(text)));
  if (addsToIt && thread && (thread.step > 0 || !beginnings.has(thread.topic))) {
    if (course.trouble) return speakOf("stay");
    const isQuotable = isBrief && !topic && !values.little && (zh ? [...text].length > 3 : /\S\s+\S/.test(text));
    return speakOf("more", { ...values, quote: isQuotable ? text.replace(/[\s.,!~。，！～]+$/u, "") : undefined });
  }
  return speakOf(topic ?? (heard.isQuestion ? "question" : "statement"), values);
}

/** Begins a conversation with the first of these lines. The others follow as the user answers. */
export function begin(course: Course, lines: string[]): string {
  course.isChinese = isChinese(lines[0]!);
  course.thread = { topic: "taste", lines, step: 0, values: {} };
  course.said.push(lines[0]!);
  return lines[0]!;
}

/** A being's first words when it begins the conversation. */
export function greet(scene: Scene, course: Course): string {
  course.isChinese = scene.isChinese;
  return open(scene, course, "greet", {});
}

/** What a being writes when it comes back to the user later, preferably about something that the user has told. */
export function think(scene: Scene, course: Course): string {
  course.isChinese ??= scene.isChinese;
  if (course.trouble && course.trouble.topic !== "crisis")
    return open(scene, course, "thoughtOfTrouble", course.trouble.values);
  return course.event
    ? open(scene, course, "thoughtOfEvent", { event: course.event })
    : open(scene, course, "thought", {});
}

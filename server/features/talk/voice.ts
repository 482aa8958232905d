import type { Topic } from "./understand";

/**
 * What a being says about a topic: the first line at once, and the next line each time the user has answered. A line
 * break begins a new message on the phone. A first message in brackets is only a thought, and "sticker" sends a
 * sticker. Braces stand for the user's name or words: a line is skipped when one of them is missing.
 * After a no, or when the user doesn't know, the first message of the next line wouldn't fit: it is left out, or
 * replaced by a message before it that begins with "no:".
 */
export type Thread = string | string[];
export type Lines = { [Name in Topic]?: Thread[] };

/** What a being can explain: the question, and its answer in English and in Chinese. */
export type Guide = [question: RegExp, english: string, chinese: string][];

/** How one being talks, in both languages. */
export interface Voice {
  guide?: Guide;
  zh: Lines;
  en: Lines;
}

/** A being without lines for a topic uses its lines for the wider topic. */
export const wider: { [Name in Topic]?: Topic } = {
  petGrief: "grief",
  heartbreak: "sad",
  setback: "sad",
  lonely: "sad",
  illness: "sad",
  sleepless: "tired",
  crush: "news",
  birthday: "news",
  joy: "news",
  bye: "night",
  nightAfterTrouble: "night",
  howAreYou: "doing",
  greet: "hello",
  compliment: "love",
  mishap: "statement",
  more: "statement",
  keeps: "always",
  app: "who",
  dream: "statement",
  hobby: "culture",
  moved: "plans",
  secret: "stay",
  always: "love",
  myEnglish: "sorry",
  quit: "work",
  money: "worry",
  missing: "sad",
  reply: "advice",
  neverMind: "gentle",
  home: "hello",
  aboutMe: "statement",
  exclaim: "statement",
  gift: "question",
  yourHeart: "taste",
  poem: "joke",
  trivia: "joke",
  able: "who",
  areYou: "taste",
  relief: "yes",
  back: "hello",
  wow: "yes",
  request: "question",
  myDay: "chat",
  bored: "chat",
  story: "joke",
  hungry: "food",
  cooking: "food",
  rain: "weatherAsk",
  snow: "weatherAsk",
  sun: "weatherAsk",
  study: "work",
  think: "advice",
  howTo: "advice",
  opinion: "advice",
  recommend: "advice",
  myName: "who",
  favourite: "taste",
  why: "question",
  long: "statement",
  gentle: "stay",
  pet: "statement",
  family: "statement",
  culture: "statement",
  sport: "statement",
  plans: "statement",
  fine: "yes",
  laugh: "yes",
  no: "yes",
  unsure: "yes",
  again: "yes",
  emoji: "yes",
  sticker: "yes",
  huh: "complaint",
  file: "voice",
  thoughtOfEvent: "thought",
  thoughtOfTrouble: "thought",
};

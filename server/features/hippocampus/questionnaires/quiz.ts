export type Words = [chinese: string, english: string];

/** The position of a language's text in `Words`. */
export const columnOf = (language: string) => (language.startsWith("zh") ? 0 : 1);

/** The letters of a question's options. */
export const KEYS = "ABCD";

interface Role {
  name: Words;
  line: Words;
  strength: Words;
  blindSpot: Words;
  reaction: Words;
}

/** Four roles, and questions with one option for each of them, in the roles' order. */
export interface Quiz {
  id: string;
  title: Words;
  subtitle: Words;
  roles: Role[];
  questions: { text: Words; options: [choice: Words, reason: Words][] }[];
}

import { isRecord, parseRecord } from "../shared/json";
import { jsonTexts } from "./jsonTexts";
import { finishNow, type Pausable } from "./pausable";

/** Where each request carries user text; "*" stands for every element of a list or value of an object. */
const TEXT_PATHS: Record<string, string[]> = {
  CompleteNewUserOnboarding: [
    "preferredName",
    "preferenceText",
    "beingName",
    "beingDescription",
    "beingCustomInstruction",
  ],
  CompleteLegacyOnboarding: [
    "preferredName",
    "preferenceText",
    "being.name",
    "being.description",
    "being.customInstruction",
    "being.openingScenario",
    "chatImport.beingName",
    "chatImport.beingDescription",
    "chatImport.beingCustomInstruction",
    "chatImport.fileName",
  ],
  UpdateUserPersonalization: ["preferredName", "preferenceText"],
  SetUserCustomPrompt: ["prompt"],
  CreateBeing: ["name", "description", "customInstruction", "openingScenario"],
  UpdateBeing: ["name", "description", "customInstruction"],
  CreateBeingSkill: ["name", "condition", "instruction"],
  UpdateBeingSkill: ["name", "condition", "instruction"],
  CreateBeingMemory: ["content"],
  UpdateBeingMemory: ["content"],
  SendLoomMessage: ["text"],
  UpdateMessage: ["text"],
  RenameChat: ["title"],
  SendPhoneMessage: ["text", "quoteText", "image.fileName"],
  SendUserFeedback: ["title", "body"],
  CreateSkin: ["name"],
  UpdateSkin: ["name"],
  SendSkinMessage: ["text"],
  PublishSocialPost: ["text", "images.*.fileName"],
  PublishSocialComment: ["text", "images.*.fileName"],
  SendSocialMessage: ["text", "image.fileName", "voice.fileName"],
  SendRoleplayMessage: ["text"],
  EditRoleplayMessage: ["text"],
  SetRoleplayAuthorNotes: ["notes.chat.text", "notes.card.text"],
  SetRoleplayAuthorNoteDefaults: ["note.text"],
  SaveChatKeepsake: ["work.title", "work.annotation"],
  SaveProductSurvey: ["answers.*.text", "answers.*.note"],
  PreviewChatImport: ["fileName"],
  PreviewPersonaImport: ["fileName"],
  ImportChatHistory: ["fileName", "beingName", "beingDescription", "beingCustomInstruction"],
  SetOstrelBridgePrompts: ["codex", "mcp"],
  RegisterBridgeTerminal: ["agentName", "terminalLabel"],
  GenerateRoleplayDraft: ["prefix"],
};

function valuesAt(value: unknown, [segment, ...rest]: string[]): unknown[] {
  if (segment === undefined) return [value];
  if (typeof value !== "object" || value === null) return [];
  if (segment === "*") return Object.values(value).flatMap((inner) => valuesAt(inner, rest));
  if (segment in value) return valuesAt((value as Record<string, unknown>)[segment], rest);
  // A message keeps the chosen member of a one-of group under the group's name.
  const group = Object.values(value).find((inner) => isRecord(inner) && inner.case === segment);
  return valuesAt((group as { value: unknown } | undefined)?.value, rest);
}

/** The user texts of a request, by its method's name. */
export function requestContentTexts(method: string, request: unknown): string[] {
  const paths = Object.hasOwn(TEXT_PATHS, method) ? TEXT_PATHS[method]! : [];
  return paths.flatMap((path) => valuesAt(request, path.split("."))).filter((value) => typeof value === "string");
}

const DECODED_BYTES = 262_144;

function* decodeText(bytes: Uint8Array): Pausable<string> {
  const parts: string[] = [];
  for (let start = 0; start < bytes.length;) {
    let end = Math.min(start + DECODED_BYTES, bytes.length);
    // A character's later bytes begin with the bits 10: go back to where one starts.
    for (let back = 0; back < 3 && end < bytes.length && (bytes[end]! & 0xc0) === 0x80; back++) end--;
    parts.push(new TextDecoder("utf-8", { ignoreBOM: start > 0 }).decode(bytes.subarray(start, end)));
    start = end;
    yield;
  }
  return parts.join("");
}

function* lineTexts(jsonLines: string): Pausable<string[]> {
  const texts: string[][] = [];
  for (let start = 0; start < jsonLines.length;) {
    const lineBreak = jsonLines.indexOf("\n", start);
    const end = lineBreak === -1 ? jsonLines.length : lineBreak;
    const line = jsonLines.slice(start, end);
    if (/\S/.test(line)) texts.push(yield* jsonTexts(line));
    start = end + 1;
    yield;
  }
  return texts.flat();
}

/** The texts of an uploaded file. A JSON file with invalid content counts as one text. */
export function* importedTexts(fileName: string, content: Uint8Array): Pausable<string[]> {
  const ending = /\.(txt|md|markdown|json|jsonl)$/i.exec(fileName)?.[1]?.toLowerCase();
  if (!ending || content.length === 0) return [];
  const text = yield* decodeText(content);
  if (ending !== "json" && ending !== "jsonl") return [text];
  try {
    return yield* ending === "json" ? jsonTexts(text) : lineTexts(text);
  } catch {
    return [text];
  }
}

export function importedContentTexts(fileName: string, content: Uint8Array): string[] {
  return finishNow(importedTexts(fileName, content));
}

export function jsonContentTexts(json: string): string[] {
  return finishNow(jsonTexts(json));
}

/** The texts that the user typed instead of choosing an offered answer. */
export function skinAnswerContentTexts(answersJson: string): string[] {
  const answers = Object.values(parseRecord(answersJson) ?? {});
  return answers.flatMap((answer) => (isRecord(answer) && typeof answer.other === "string" ? [answer.other] : []));
}

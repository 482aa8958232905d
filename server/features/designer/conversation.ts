/*
 * Holds the state of the designer's chats: one conversation per skin, kept with the account and
 * created empty the first time it is asked for, even by a mere read. A conversation has at most
 * one `run`, whose `item` is the same object as an entry in `items`, so progress written to the
 * run shows in the list at once. Pictures become files of the account, and items refer to them by
 * `mediaRef`.
 */
import type {
  SkinConversationItemSchema,
  SkinImageContent,
  SkinPreviewUpload,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { sha256, type Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, type Fields } from "../../feature";

export type Item = Fields<typeof SkinConversationItemSchema> & {
  id: string;
  runId: string;
  role: "user" | "assistant";
  text: string;
  status: string;
  events: { id: string; text: string; tool?: Tool }[];
};
type Tool = {
  toolName: string;
  status: string;
  startedAt: bigint;
  finishedAt: bigint;
  imageOperation: number;
  targets: string[];
};

export type Answers = Record<string, { selectedIds: string[]; other: string }>;

export type Run = { id: string; item: Item; sequence: number; controller: AbortController };

export type Conversation = {
  items: Item[];
  run?: Run;
  /** The wish of the latest run, so that an interrupted run can continue without asking again. */
  wish?: { text: string; isAnswered: boolean };
  /** Turns the user's answers to the designer's questions into the next wish. */
  afterAnswers?: (answers: Answers) => string;
};

const conversations = keptWith((_account: Account) => new Map<string, Conversation>());

export function conversationOf(account: Account, skinId: string): Conversation {
  const known = conversations(account).get(skinId);
  if (known) return known;
  const created: Conversation = { items: [] };
  conversations(account).set(skinId, created);
  return created;
}

export const allConversations = (account: Account) => [...conversations(account).values()];

/**
 * A PNG starts with an 8-byte signature, then 4 bytes of chunk length and 4 of chunk type, so the
 * width stands at byte 16 and the height at byte 20. Both are big-endian, which is what
 * `getUint32` reads by default.
 */
const PNG_WIDTH_AT = 16;

/** Keeps a picture as a file of the account, where the app fetches it. */
export function keepImage(
  server: Companion,
  account: Account,
  { mimeType, content }: Pick<SkinImageContent, "mimeType" | "content">,
) {
  const mediaRef = `skin-image-${server.newId()}`;
  account.files.set(mediaRef, { mimeType, content });
  // The bytes may be a window into a larger buffer, so the view needs their offset as well.
  const view = new DataView(content.buffer, content.byteOffset, content.byteLength);
  const isPng = mimeType === "image/png" && content.length > PNG_WIDTH_AT + 8;
  const [width, height] = isPng ? [view.getUint32(PNG_WIDTH_AT), view.getUint32(PNG_WIDTH_AT + 4)] : [0, 0];
  return { mediaRef, contentSha256: sha256(content), width, height, mimeType };
}

export function addPreview(server: Companion, account: Account, item: Item, upload: SkinPreviewUpload): void {
  const { sceneId, stateId, title, width, height, image } = upload;
  if (!image) return;
  // The preview belongs to the latest `send_preview` step of the run; without one, the event id
  // stays empty.
  const event = item.events.findLast(({ tool }) => tool?.toolName === "send_preview");
  const kept = keepImage(server, account, image);
  item.previews = [
    ...(item.previews ?? []),
    { eventId: event?.id ?? "", sceneId, stateId, title, width, height, image: kept },
  ];
}

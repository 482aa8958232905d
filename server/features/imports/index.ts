/*
 * Previews and carries out the import of chats and characters into an account. Chats come either
 * from a website or from a file. For a file, the client can ask for a preview, then sends the
 * content again with the chosen indexes, and the chats are read anew from it. A character's file
 * is read at once into a draft kept for the account, and the client asks for it by its record id
 * until it is ready.
 */
import { Code } from "@connectrpc/connect";
import type { ImportChatHistoryRequest } from "@/core/rpc/gen/companion/v1/companion_pb";
import { imageTypeOf } from "@/core/shared/imageTypes";
import { sha256, type Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Caller, type Feature } from "../../feature";
import { titleFrom } from "../../language";
import type { BeingRecord } from "../../records";
import { createBeing, requireBeing, savedBeing } from "../beings";
import { saveAttachment } from "../chats";
import { importWebsiteChats, previewWebsiteChats } from "../legacy";
import { readChatExport, type ExportedChat } from "./chatExports";
import type { PackedFile } from "./files";
import { readPersona } from "./personaDocument";

/**
 * How long after its upload a draft is still reported as running.
 */
const ANALYSIS_MS = 2_500;

/**
 * The persona is complete when it is put here; readyAt only holds back the answer.
 */
const drafts = keptWith(
  (_account: Account) => new Map<string, { readyAt: number; persona: ReturnType<typeof readPersona> }>(),
);

/**
 * 0 when no message has a known time.
 */
const lastAt = ({ messages }: ExportedChat) => messages.reduce((last, { at }) => Math.max(last, at), 0);
const titleOf = ({ title, messages }: ExportedChat) =>
  title || titleFrom(messages.find(({ text }) => text)?.text ?? "");

/** The speakers of an export that doesn't say which of them is the user. */
function unknownSpeakers(chats: ExportedChat[]) {
  const samples = new Map<string, string>();
  for (const { speaker, text } of chats.flatMap(({ messages }) => messages)) {
    // Spreading splits by code points, so the cut after 80 can't halve a surrogate pair.
    if (!samples.has(speaker)) samples.set(speaker, [...text].slice(0, 80).join(""));
  }
  // One speaker called user anywhere in the export is enough to need no question.
  return samples.has("user") ? [] : [...samples].map(([name, sample]) => ({ name, sample }));
}

/** Turns a file from an export into a message's attachment; gives an empty list when the file is damaged. */
function attach(owner: Pick<Caller, "server" | "account">, { name, unpack }: PackedFile) {
  const content = unpack();
  if (!content) return [];
  const upload = {
    client_attachment_id: `import-${owner.server.newId()}`,
    file_name: name,
    mime_type: imageTypeOf(content) ?? "application/octet-stream",
    content: Buffer.from(content).toString("base64"),
  };
  return [saveAttachment(owner, upload)];
}

function exportIn(content: Uint8Array) {
  const found = readChatExport(content);
  if (!found) throw refusal("chatImport.personaFallback");
  return found;
}

function targetOf(server: Companion, account: Account, request: ImportChatHistoryRequest): BeingRecord {
  if (request.beingId) return requireBeing(account, request.beingId);
  return createBeing(server, account, {
    name: request.beingName,
    description: request.beingDescription,
    custom_instruction: request.beingCustomInstruction,
  });
}

/** Brings chats and characters from elsewhere. */
export const imports: Feature = {
  calls: {
    previewChatImport({ content, website }, { account }) {
      if (website) return previewWebsiteChats(account, website.legacyAccessToken);
      const { provider, chats } = exportIn(content);
      const sourceRoles = unknownSpeakers(chats);
      // The index is the chat's place in the export, which importChatHistory takes back as the
      // selection. The token is a hash of the content and is filled only when someone must still
      // say which speaker is the user.
      return {
        provider: sourceRoles.length > 0 ? "model_mapped" : provider,
        previewToken: sourceRoles.length > 0 ? sha256(content) : "",
        sourceRoles,
        conversations: chats.map((chat, index) => ({
          index,
          title: titleOf(chat),
          lastMessageAt: BigInt(lastAt(chat)),
          messageCount: chat.messages.length,
          missingAttachmentCount: chat.missing.length,
          missingAttachmentNames: chat.missing,
        })),
      };
    },
    importChatHistory(request, { server, account }) {
      const { website, content, selectedConversationIndexes: chosen, userSourceRole } = request;
      if (website) {
        const being = targetOf(server, account, request);
        const chatIds = importWebsiteChats(server, account, being.id, website);
        // Read after the import, so that the revision includes what it wrote.
        const requiredRevision = BigInt(account.ledger.revision);
        return {
          being: savedBeing(being),
          firstChat: { chatId: chatIds[0] },
          importedChatCount: chatIds.length,
          requiredRevision,
        };
      }
      const { chats } = exportIn(content);
      // Without a token this isn't checked, as the preview leaves it empty when the user's speaker
      // is known.
      if (request.previewToken && request.previewToken !== sha256(content)) throw refusal("chatImport.previewExpired");
      if (unknownSpeakers(chats).length > 0 && !userSourceRole) throw refusal("chatImport.speakerRequired");
      // The indexes count the chats in the order of the export, so the choice has to come before
      // the sorting. Oldest first makes the newest chat the last one written.
      const selected = chats.filter((_, index) => chosen.includes(index)).toSorted((a, b) => lastAt(a) - lastAt(b));
      const isIncomplete = selected.some(({ missing }) => missing.length > 0);
      if (selected.length === 0 || (isIncomplete && !request.allowMissingAttachments)) {
        throw refusal("chatImport.attachmentsMissing", Code.FailedPrecondition);
      }
      // Comes after the refusals above, so that they don't leave a new being behind.
      const being = targetOf(server, account, request);
      let firstChatId = "";
      const requiredRevision = account.change((write) => {
        for (const chat of selected) {
          const id = server.newId();
          // Overwritten on each turn, so the newest chat's id is the one that is returned.
          firstChatId = id;
          const end = lastAt(chat) || Date.now();
          // Messages without a time are placed one second apart before the end, in their order:
          // three of them get end - 3000, end - 2000 and end - 1000.
          const times = chat.messages.map(({ at }, place) => at || end - (chat.messages.length - place) * 1000);
          write.put("chats", {
            id,
            being_id: being.id,
            title: titleOf(chat),
            memory_level: "medium",
            created_at: times[0] ?? end,
            updated_at: end,
          });
          // Everyone but the user's speaker becomes the assistant, so in a chat of several people
          // the other voices merge into one.
          chat.messages.forEach(({ speaker, text, files }, place) =>
            write.put("messages", {
              id: server.newId(),
              being_id: being.id,
              chat_id: id,
              role: speaker === (userSourceRole || "user") ? "user" : "assistant",
              text,
              attachments_json: JSON.stringify((files ?? []).flatMap((file) => attach({ server, account }, file))),
              created_at: times[place]!,
            }),
          );
        }
      });
      return {
        being: savedBeing(being),
        firstChat: { chatId: firstChatId },
        importedChatCount: selected.length,
        importedMessageCount: selected.reduce((sum, { messages }) => sum + messages.length, 0),
        requiredRevision,
      };
    },
    previewPersonaImport({ fileName, content }, { server, account }) {
      const persona = readPersona(fileName, content);
      if (!persona.isReadable) return { status: "failed", failureReason: "persona.importFailed" };
      const recordId = server.newId();
      drafts(account).set(recordId, { persona, readyAt: Date.now() + ANALYSIS_MS });
      return { status: "running", recordId };
    },
    getPersonaImportDraft({ recordId }, { account }) {
      const draft = drafts(account).get(recordId);
      if (!draft) return { status: "failed", recordId, failureReason: "persona.importFailed" };
      if (Date.now() < draft.readyAt) return { status: "running", recordId };
      const { name, description, instruction, sourceChars, truncated } = draft.persona;
      return { status: "ready", recordId, name, description, instruction, sourceChars, truncated };
    },
  },
};

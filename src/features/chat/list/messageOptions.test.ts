/*
 * Checks which actions each message offers, depending on its place in the chat, its delivery
 * status and whether older messages remain to be loaded. As in the list, the landmarks are found
 * once for all messages and then used for each of them.
 */
import type { ChatMessage } from "@/data/projections/chatMessage";
import { findLandmarks, messageOptions } from "./messageOptions";

const aMessage = (id: string, role: ChatMessage["role"], changes: Partial<ChatMessage> = {}) =>
  ({ id, role, text: "hello", ...changes }) as ChatMessage;

const chat = [aMessage("1", "user"), aMessage("2", "assistant"), aMessage("3", "user"), aMessage("4", "assistant")];

/**
 * Gives one string per message, such as "edit delete", or "" if nothing is offered. By default the
 * whole chat is loaded and history can't be edited.
 */
function offered(messages: ChatMessage[], { older = false, history = false } = {}): string[] {
  const landmarks = findLandmarks(messages, older);
  return messages.map((message) => {
    const { canEdit, canDelete, showRegenerate } = messageOptions(message, landmarks, history);
    return [canEdit && "edit", canDelete && "delete", showRegenerate && "regenerate"].filter(Boolean).join(" ");
  });
}

test("only the latest of each speaker can be changed, unless the user may edit history", () => {
  expect(offered(chat)).toEqual(["", "", "edit delete", "edit regenerate"]);
  expect(offered(chat, { history: true })).toEqual(["edit", "edit", "edit delete", "edit regenerate"]);
});

test("the message that a chat began with stays", () => {
  // Question 1 is both the latest and the first, so it can't be deleted. With older messages
  // outstanding, the first question is unknown and the same message can be.
  expect(offered(chat.slice(0, 2))).toEqual(["edit", "edit regenerate"]);
  expect(offered(chat.slice(0, 2), { older: true })).toEqual(["edit delete", "edit regenerate"]);
});

test("a message that isn't on the server can't be changed there", () => {
  // "pending-a" isn't numeric, so the message counts as not stored.
  const offersOf = (changes: Partial<ChatMessage>) => offered([...chat, aMessage("pending-a", "user", changes)]).at(-1);
  expect(offersOf({ delivery_status: "sending" })).toBe("");
  expect(offersOf({ delivery_status: "failed" })).toBe("edit");
  expect(offersOf({ delivery_status: "failed", text: "" })).toBe("");
});

import { useState } from "react";
import {
  initialChatRowIdentity,
  projectChatRows,
  type ChatRow,
  type ChatRowStream,
} from "@/conversation/rows/chatRows";
import type { ChatMessage } from "@/data/projections/chatMessage";

type Inputs = { messages: ChatMessage[] } & ChatRowStream;

/**
 * The rows of a chat. They are computed again when a message or the identity of the streaming reply changes, but not
 * for each piece of its text.
 */
export function useChatRows(inputs: Inputs): ChatRow[] {
  const [last, setLast] = useState(() => project(inputs, initialChatRowIdentity));
  const known = last.inputs;
  const isSame =
    known.messages === inputs.messages &&
    known.active === inputs.active &&
    known.requestId === inputs.requestId &&
    known.assistantMessageId === inputs.assistantMessageId;
  if (isSame) return last.rows;
  const next = project(inputs, last.identity);
  setLast(next);
  return next.rows;
}

const project = (inputs: Inputs, identity: typeof initialChatRowIdentity) => ({
  inputs,
  ...projectChatRows(inputs.messages, inputs, identity),
});

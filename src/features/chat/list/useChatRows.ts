import { useState } from "react";
import {
  initialChatRowIdentity,
  projectChatRows,
  type ChatRow,
  type ChatRowStream,
} from "@/conversation/rows/chatRows";
import type { ChatMessage } from "@/data/projections/chatMessage";

type Inputs = { messages: ChatMessage[] } & ChatRowStream;

/** The rows of a chat. They are made anew only when a message or the reply's identity changes, not for its words. */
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

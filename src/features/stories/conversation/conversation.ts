import { createChanges } from "./changes";
import { createChatCopy } from "./chatCopy";
import { createRequests } from "./requests";
import { createStory, type ConversationParts } from "./story";

export type Conversation = ReturnType<typeof createConversation>;

/**
 * One chat with a character card: a copy of its messages, and what the user asks of the server. It outlives its screen,
 * so that neither a renewed session nor a look at another page forgets a request.
 */
export function createConversation(parts: ConversationParts) {
  const story = createStory(parts);
  const copy = createChatCopy(story, (isCurrent) => requests.settle(isCurrent));
  const requests = createRequests(story, copy);
  return { store: story.store, ...copy, ...requests, ...createChanges(story, copy) };
}

import type { ViewStyle } from "react-native";
import { messageDayKey } from "./time/messageTime";

type GroupedMessage = { role: string; created_at: number };

type MessageGrouping = {
  /** The message opens a new day. */
  showDate: boolean;
  /** The message opens a run of messages by one speaker. */
  showAvatar: boolean;
  /** The room below. */
  spacing: 24 | 8;
};

/** How a message stands to the messages drawn directly above and below it. */
export function messageGrouping(
  message: GroupedMessage,
  previous: GroupedMessage | undefined,
  next: GroupedMessage | undefined,
  timeZone: string,
  locale: string,
): MessageGrouping {
  const dayOf = ({ created_at }: GroupedMessage) => messageDayKey(created_at, timeZone, locale);
  return {
    showDate: !previous || dayOf(previous) !== dayOf(message),
    showAvatar: previous?.role !== message.role,
    spacing: next?.role === message.role ? 8 : 24,
  };
}

/** The classes that make the room below a message. */
export const messageSpacing: Record<MessageGrouping["spacing"], string> = { 24: "mb-6", 8: "mb-2" };

/** On tablets and in wide windows a conversation stays a column whose lines are easy to read. */
export const conversationColumn: ViewStyle = { width: "100%", maxWidth: 760, alignSelf: "center" };

export const messageListContentStyle: ViewStyle = {
  ...conversationColumn,
  flexGrow: 1,
  justifyContent: "flex-start",
  paddingHorizontal: 18,
  paddingTop: 24,
  paddingBottom: 16,
};

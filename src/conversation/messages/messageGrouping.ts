import type { ViewStyle } from "react-native";
import { messageDayKey } from "./time/messageTime";

type GroupedMessage = { role: string; created_at: number };

type MessageGrouping = {
  /** True for the first message of a day. */
  showDate: boolean;
  /** True for the first of several consecutive messages by the same speaker. */
  showAvatar: boolean;
  /** Space below the message. */
  spacing: 24 | 8;
};

/** What a message shows, depending on the messages directly above and below it. */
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

/** CSS classes for the space below a message. */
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

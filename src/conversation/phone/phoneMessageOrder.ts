import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

type Placed = Pick<PhoneModeMessage, "id" | "created_at" | "context_position">;

/**
 * Sorts messages by time. Messages with a position in the being's context are then put in the order of those positions,
 * within the rows that such messages occupy.
 */
export function orderPhoneMessages<Message extends Placed>(messages: readonly Message[]): Message[] {
  const byTime = [...messages].sort((a, b) => a.created_at - b.created_at || a.id.localeCompare(b.id));
  const byPosition = byTime
    .filter((message) => message.context_position)
    .sort((a, b) => comparePositions(a.context_position, b.context_position) || compareTexts(a.id, b.id));
  let next = 0;
  return byTime.map((message) => (message.context_position ? byPosition[next++]! : message));
}

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/** Decimal numbers of any length, so never as floating-point numbers. */
function comparePositions(a: string, b: string): number {
  const [wholeA = "", fractionA = ""] = a.split(".");
  const [wholeB = "", fractionB = ""] = b.split(".");
  const digits = Math.max(fractionA.length, fractionB.length);
  return (
    wholeA.length - wholeB.length ||
    compareTexts(wholeA, wholeB) ||
    compareTexts(fractionA.padEnd(digits, "0"), fractionB.padEnd(digits, "0"))
  );
}

/** A sent text keeps its key, and so its row, when the stored message replaces the copy that was being sent. */
export function phoneMessageKey(message: Pick<PhoneModeMessage, "id" | "kind" | "role" | "client_message_id">): string {
  const { id, kind, role, client_message_id } = message;
  const isOwnText = role === "user" && kind !== "image_message" && kind !== "voice_message";
  return isOwnText && client_message_id ? `user:${client_message_id}` : id;
}

import { randomUUID } from "@/platform/crypto";
import { exists, t } from "../i18n";
import { isModerationReason, moderationMessage } from "./moderation";

/** What the user reads about an error code of the realtime protocol. */
export function protocolErrorMessage(code: string, categories?: unknown): string {
  const trimmed = code.trim();
  if (isModerationReason(trimmed)) return moderationMessage(categories);
  const key = `errors.ws.${trimmed}`;
  return t(exists(key) ? key : "errors.local.requestFailed");
}

type ProtocolError = { code: string; reason?: string; content_categories?: unknown };

/** What the user reads about a whole error message; its reason says more than its code. */
export function protocolErrorDisplayMessage({ code, reason, content_categories }: ProtocolError): string {
  const finer = reason?.trim() || code.trim();
  if (isModerationReason(finer) || code === "APP-CONTENT-001") return moderationMessage(content_categories);
  return protocolErrorMessage(exists(`errors.ws.${finer}`) ? finer : code);
}

/** Serves as both the client message id and the request id of what the user sends. */
export function newUserMessageID(): string {
  return randomUUID();
}

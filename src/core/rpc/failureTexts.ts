import { Code, ConnectError } from "@connectrpc/connect";
import { exists, t } from "../i18n";
import { UserErrorDetailSchema, type UserErrorDetail } from "./gen/companion/v1/companion_pb";
import { ContentModerationError, isModerationReason, moderationMessage } from "./moderation";
import { protocolErrorMessage } from "./protocolErrors";
import { API_URL_SETTING, buildCompanionRPCBaseURL } from "./serverAddress";
import { noteToldFailure } from "./toldFailures";

const BAD_ADDRESS = [
  "URL is not valid",
  "contains user credentials",
  "Invalid URL",
  `Invalid ${API_URL_SETTING}`,
  "must use HTTP",
].map((text) => text.toLowerCase());

export function userErrorDetail(failure: unknown): UserErrorDetail | undefined {
  return ConnectError.from(failure).findDetails(UserErrorDetailSchema)[0];
}

const WITHOUT_ANSWER = [Code.Unknown, Code.Unavailable, Code.DeadlineExceeded, Code.Canceled];

/** Whether a call got no answer. The server may have done its work all the same. */
export function isUnanswered(failure: unknown): boolean {
  return WITHOUT_ANSWER.includes(ConnectError.from(failure).code);
}

/** To the user, a server that takes too long is the same as one that can't be reached. */
const isOutOfReach = ({ code }: ConnectError) => code === Code.Unavailable || code === Code.DeadlineExceeded;

/** Whether a call failed only because no answer came. Errors from elsewhere, such as the app's own, don't count. */
export const hadNoAnswer = (failure: unknown): boolean => failure instanceof ConnectError && isUnanswered(failure);

export const isUnauthenticatedError = (failure: unknown): boolean =>
  failure instanceof ConnectError && failure.code === Code.Unauthenticated;

/** The server's reason code; empty when it gave none. */
export function companionRPCErrorReason(failure: unknown): string {
  return userErrorDetail(failure)?.reason.trim() ?? "";
}

export function companionRPCMinimumSupportedAppVersion(failure: unknown): string {
  return userErrorDetail(failure)?.minimumSupportedAppVersion.trim() ?? "";
}

function companionRPCConfigErrorMessage(): string {
  return t("errors.local.invalidServiceUrl", { url: buildCompanionRPCBaseURL() });
}

function knownReasonMessage(reason: string, categories?: unknown): string | undefined {
  if (isModerationReason(reason)) return moderationMessage(categories);
  if (reason.startsWith("APP-IMAGE-") || exists(`errors.ws.${reason}`)) return protocolErrorMessage(reason);
  return exists(`errors.server.${reason}`) ? t(`errors.server.${reason}`) : undefined;
}

/** What the user reads about a server's reason code. */
export function companionServerReasonMessage(reason: string, fallbackKey: string, categories?: unknown): string {
  return knownReasonMessage(reason.trim(), categories) ?? t(fallbackKey);
}

/** The one line that the user reads when a call has failed, whatever the failure. */
export function companionRPCErrorMessage(failure: unknown, fallbackKey: string): string {
  const text = messageOf(failure, fallbackKey);
  noteToldFailure(failure, text);
  return text;
}

function messageOf(failure: unknown, fallbackKey: string): string {
  const error = ConnectError.from(failure);
  const { cause } = error;
  const blocked = [failure, cause].find((value) => value instanceof ContentModerationError);
  if (blocked) return blocked.message;

  const raw = `${error.rawMessage} ${cause instanceof Error ? cause.message : ""}`.toLowerCase();
  if (BAD_ADDRESS.some((text) => raw.includes(text))) return companionRPCConfigErrorMessage();

  const known = knownReasonMessage(companionRPCErrorReason(error), userErrorDetail(error)?.contentCategories);
  return known ?? t(isOutOfReach(error) ? "errors.local.serverUnavailable" : fallbackKey);
}

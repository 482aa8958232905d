import type { Interceptor } from "@connectrpc/connect";
import { contentRulesArrive, useClientSettings } from "../settings/clientSettings";
import { isRecord, textOf } from "../shared/json";
import { CompanionService } from "./gen/companion/v1/companion_pb";
import { checkContent } from "./moderation";
import { finishInSlices, type Pausable } from "./pausable";
import { importedTexts, requestContentTexts, skinAnswerContentTexts } from "./requestTexts";

const FILE_IMPORTS = ["PreviewChatImport", "PreviewPersonaImport", "ImportChatHistory"];

function uploadedFile(method: string, request: Record<string, unknown>): { fileName: string; content: Uint8Array } {
  const upload = method === "CompleteLegacyOnboarding" ? request.chatImport : request;
  const carriesFile = method === "CompleteLegacyOnboarding" || FILE_IMPORTS.includes(method);
  const { fileName, content } = carriesFile && isRecord(upload) ? upload : {};
  return { fileName: textOf(fileName), content: content instanceof Uint8Array ? content : new Uint8Array() };
}

function carriesText(method: string, request: Record<string, unknown>): boolean {
  const isAnswer = method === "AnswerSkinQuestions";
  return (
    isAnswer || requestContentTexts(method, request).some(Boolean) || uploadedFile(method, request).content.length > 0
  );
}

function* checkRequest(method: string, request: Record<string, unknown>): Pausable<void> {
  yield* checkContent(requestContentTexts(method, request));
  const { fileName, content } = uploadedFile(method, request);
  yield* checkContent(yield* importedTexts(fileName, content));
  if (method === "AnswerSkinQuestions") yield* checkContent(skinAnswerContentTexts(textOf(request.answersJson)));
}

/** Holds back every request whose texts break the content rules. Right after the start it waits for them. */
export const contentModerationInterceptor: Interceptor = (next) => async (request) => {
  if (!request.stream && request.service.typeName === CompanionService.typeName) {
    const { method, message, signal } = request;
    const isEarly = !useClientSettings.getState().ready;
    if (isEarly && carriesText(method.name, message)) await contentRulesArrive(signal);
    await finishInSlices(checkRequest(method.name, message));
  }
  return next(request);
};

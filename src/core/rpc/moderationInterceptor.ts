import type { Interceptor } from "@connectrpc/connect";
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

function* checkRequest(method: string, request: Record<string, unknown>): Pausable<void> {
  yield* checkContent(requestContentTexts(method, request));
  const { fileName, content } = uploadedFile(method, request);
  yield* checkContent(yield* importedTexts(fileName, content));
  if (method === "AnswerSkinQuestions") yield* checkContent(skinAnswerContentTexts(textOf(request.answersJson)));
}

/** Holds back every request whose texts break the content rules. */
export const contentModerationInterceptor: Interceptor = (next) => async (request) => {
  if (!request.stream && request.service.typeName === CompanionService.typeName) {
    await finishInSlices(checkRequest(request.method.name, request.message));
  }
  return next(request);
};

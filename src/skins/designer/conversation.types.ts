import type { SkinImageOperation } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { SkinMediaRef } from "@/data/media/skinMedia";

export type SkinQuestion = {
  id: string;
  title: string;
  multiple: boolean;
  allowOther: boolean;
  options: { id: string; label: string; description?: string }[];
};

export type SkinAnswer = { questionId: string; optionIds: string[]; other: string };
export type SkinQuestionGroup = { id: string; questions: SkinQuestion[]; answers?: SkinAnswer[] };

/** A picture of the conversation: on the server, on the device, or in the message itself. */
export type SkinPicture = {
  mimeType: string;
  /** In base64. */
  data: string;
  media?: SkinMediaRef;
  uri?: string;
  thumbnailURI?: string;
};

export type SkinPreviewPicture = SkinPicture & {
  eventId: string;
  width: number;
  height: number;
  sceneId: string;
  stateId: string;
  title: string;
};

export type SkinToolStep = {
  toolName: string;
  status: string;
  targets: string[];
  imageOperation: SkinImageOperation;
  startedAt: number;
  finishedAt: number;
};

/** What the designer wrote, or one step that it took. */
export type SkinEvent = { id: string; text: string; tool?: SkinToolStep };

export type SkinConversationItem = {
  id: string;
  runId: string;
  role: "user" | "assistant";
  text: string;
  status: string;
  /** The last piece of streamed text that the item holds. */
  streamSequence?: number;
  events: SkinEvent[];
  images: SkinPicture[];
  previews: SkinPreviewPicture[];
  question?: SkinQuestionGroup;
  previewRevision?: string;
};

export type SkinConversation = { items: SkinConversationItem[]; running: boolean; loaded: boolean };

/** The step that the designer is busy with. */
export type SkinActivity = {
  runId: string;
  toolCallId: string;
  toolName: string;
  targets: string[];
  imageOperation: SkinImageOperation;
  phase: string;
  startedAt: number;
  sequence: number;
};

/** Text of the running reply that no fetched item holds yet. */
export type SkinStream = {
  runId: string;
  sequence: number;
  events: Record<string, { text: string; sequence: number }>;
};

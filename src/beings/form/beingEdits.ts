import type { AssistantContext } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { ChatBackgroundDraft, ImageEdit } from "@/session/account/imageEdits";
import { withFrequency, type ProactiveFrequency } from "./proactiveFrequency";

/** The settings for how much the product's assistant keeps in mind, in the order of the form's fields. */
export const contextFields = [
  "summaryTriggerTokens",
  "overlapTokens",
  "regressionOriginalTokens",
  "regressionSummaryTokens",
] as const;
export type ContextTexts = Record<(typeof contextFields)[number], string>;
const MAX_TOKENS = 2 ** 31 - 1;

/** What a being is, as its forms show it. */
export interface BeingTexts {
  name: string;
  description: string;
  instruction: string;
}

/**
 * What the user has changed of a being. A field that they haven't touched is absent and follows the server; one that
 * they have emptied is "" and stays so.
 */
export interface BeingEdits extends Partial<BeingTexts> {
  /** Not part of the edited instruction, which may change elsewhere before the being is saved. */
  frequency?: ProactiveFrequency;
  avatar?: ImageEdit;
  chatBackground?: ImageEdit<ChatBackgroundDraft>;
  /** Only of the product's assistant. */
  context?: ContextTexts;
}

type StoredBeing = BeingTexts & { context?: ContextTexts };

/** The being as it will be saved. */
export function withEdits(stored: StoredBeing, { frequency, ...edits }: BeingEdits) {
  const draft = { ...stored, ...edits };
  return frequency ? { ...draft, instruction: withFrequency(draft.instruction, frequency) } : draft;
}

export function hasChanges(stored: StoredBeing, edits: BeingEdits): boolean {
  if (edits.avatar || edits.chatBackground) return true;
  const draft = withEdits(stored, edits);
  return (
    (["name", "description", "instruction"] as const).some((field) => draft[field] !== stored[field]) ||
    contextFields.some((field) => draft.context?.[field] !== stored.context?.[field])
  );
}

export const textsOfContext = (context: Pick<AssistantContext, keyof ContextTexts>) =>
  Object.fromEntries(contextFields.map((field) => [field, String(context[field])])) as ContextTexts;

/** The typed texts as numbers; undefined if the server wouldn't accept them. */
export function contextOfTexts(texts: ContextTexts): Record<keyof ContextTexts, number> | undefined {
  const isNumber = (text: string) => /^\d+$/.test(text) && Number(text) > 0 && Number(text) <= MAX_TOKENS;
  if (!contextFields.every((field) => isNumber(texts[field]))) return undefined;
  const context = Object.fromEntries(contextFields.map((field) => [field, Number(texts[field])])) as Record<
    keyof ContextTexts,
    number
  >;
  return context.overlapTokens < context.summaryTriggerTokens ? context : undefined;
}

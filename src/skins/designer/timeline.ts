import type { Translate } from "@/core/i18n";
import { SkinImageOperation } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { SkinConversationItem, SkinEvent, SkinPreviewPicture, SkinToolStep } from "./conversation.types";

const endStatuses = ["failed", "canceled", "interrupted"];

export type SkinMessageGroup = SkinConversationItem & {
  /** How the newest run ended, when it didn't succeed. */
  endStatus?: string;
  /** Earlier attempts that ended without a result: only their steps are left. */
  interruptions?: SkinConversationItem[];
};

const isStep = ({ tool }: SkinEvent) => tool !== undefined;
export const isShown = ({ tool, text }: SkinEvent) => (tool ? tool.status !== "running" : text.trim() !== "");

export const hasEndedBadly = ({ role, status }: SkinConversationItem) =>
  role === "assistant" && endStatuses.includes(status);

/**
 * Groups a conversation for display: attempts without a result are put together, and items with nothing to show are
 * left out.
 */
export function groupSkinMessages(items: readonly SkinConversationItem[]): SkinMessageGroup[] {
  const groups: SkinMessageGroup[] = [];
  const newest = items.findLast(({ role }) => role === "assistant");
  for (const item of items) {
    const endedBadly = hasEndedBadly(item);
    const endStatus = endedBadly && item === newest ? item.status : undefined;
    const { events, images, previews, question } = item;
    const hasText = events.some((event) => !isStep(event) && event.text.trim());
    const hasMore = images.length > 0 || previews.length > 0 || question !== undefined;
    const isOnlyWorking =
      item.role === "assistant" &&
      events.some((event) => event.tool?.status === "running") &&
      !events.some(isShown) &&
      !hasMore &&
      !endStatus;
    if (isOnlyWorking) continue;
    const isEmptyFailure = endedBadly && !item.text.trim() && !hasText && !hasMore;
    const hasSteps = events.some(isStep);
    if (isEmptyFailure && !hasSteps && !endStatus) continue;
    const last = groups.at(-1);
    if (isEmptyFailure && last?.interruptions) {
      last.interruptions.push(item);
      last.endStatus = endStatus;
    } else groups.push({ ...item, endStatus, ...(isEmptyFailure && hasSteps && { interruptions: [item] }) });
  }
  return groups;
}

type TimelineRun = { tool: boolean; events: SkinEvent[]; previews: SkinPreviewPicture[] };

/** Groups neighbouring events of the same kind. An event with pictures is a group of its own. */
export function timelineRuns({ events, previews }: SkinConversationItem): TimelineRun[] {
  const runs: TimelineRun[] = [];
  for (const event of events) {
    const own = previews.filter(({ eventId }) => eventId === event.id);
    if (own.length === 0 && !isShown(event)) continue;
    const last = runs.at(-1);
    if (last && own.length + last.previews.length === 0 && last.tool === isStep(event)) last.events.push(event);
    else runs.push({ tool: isStep(event), events: [event], previews: own });
  }
  return runs;
}

/** What the user reads while each tool runs. */
const phases: Record<string, string> = {
  get_context: "reading",
  read_files: "reading",
  describe: "reading",
  list_assets: "reading",
  read_asset: "reading",
  edit_files: "editing",
  capture_screenshot: "capturing",
  get_preview: "previewing",
  send_preview: "previewing",
};

export const toolPhase = (tool: string): string => (Object.hasOwn(phases, tool) ? phases[tool]! : "waiting");

export function skinImageFeedback(operation: SkinImageOperation | undefined, targets: string[]) {
  const names = targets.map((target) => target.replace(/\.png$/, ""));
  if (operation === SkinImageOperation.GENERATE) {
    return { action: "generate_image", phase: "generatingImage", targets: names };
  }
  if (operation === SkinImageOperation.EDIT) return { action: "edit_image", phase: "editingImage", targets: names };
  return { action: "process_image", phase: "processingImage", targets: names };
}

type Words = { t: Translate; exists: (key: string) => boolean };

export const targetName = ({ t, exists }: Words, name: string) =>
  t(exists(`skinStudio.targets.${name}`) ? `skinStudio.targets.${name}` : "skinStudio.targets.all");

export function targetText(words: Words, tool: string, targets: string[]): string {
  const isPlain = tool === "read_asset" || tool === "generate_image";
  const names = isPlain ? targets : targets.map((name) => targetName(words, name));
  return [...new Set(names)].join(words.t("skinStudio.toolSteps.targetSeparator"));
}

/** One finished step in words. */
export function describeStep(words: Words, step: SkinToolStep) {
  const { t } = words;
  const { status, startedAt, finishedAt } = step;
  const tool = step.toolName === "render_preview" ? "get_preview" : step.toolName;
  const image = tool === "generate_image" ? skinImageFeedback(step.imageOperation, step.targets) : undefined;
  const action = image?.action ?? (Object.hasOwn(phases, tool) ? tool : "unknown");
  const target = targetText(words, tool, image?.targets ?? step.targets);
  const isDone = status === "completed";
  const isKnownFailure = ["invalid", "preview_failed", ...endStatuses].includes(status);
  const isImageKept = image && (status === "invalid" || status === "preview_failed");
  const failure = isImageKept ? "image_saved_update_failed" : isKnownFailure ? status : "interrupted";
  const seconds = (finishedAt - startedAt) / 1000;
  return {
    icon: isDone ? "check" : isKnownFailure ? "alert-circle" : "minus",
    action: t(`skinStudio.${isDone ? "completedStages" : "toolSteps.actions"}.${action}`, { target }).trim(),
    failure: isDone ? "" : t(`skinStudio.toolSteps.${failure}`),
    duration: seconds >= 1 ? t("skinStudio.toolSteps.duration", { seconds: seconds.toFixed(1) }) : "",
  };
}

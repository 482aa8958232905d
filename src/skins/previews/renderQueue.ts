import type { UIArtifact } from "@ostrel/loom-ui";
import { logStudio } from "@/core/logs/studioLogs";
import type { Insets, PreviewPresetModule } from "@/slots/seam";
import type { PreviewConversation } from "./previewConversation";

export type PreviewRequest = {
  surface: "chat";
  /** Without one, the built-in look is drawn. */
  artifact?: UIArtifact;
  scene: string;
  state?: string;
  /** In points; the window's size when absent. */
  width?: number;
  height?: number;
  safeArea?: Insets;
  /** Draws the built-in look, for a skin that is an unchanged copy of it. */
  builtinCustom?: boolean;
  bundledPreset?: PreviewPresetModule;
  conversation?: PreviewConversation;
  /** Only checks that the page can be drawn, without taking a picture. */
  isTrial?: boolean;
  signal?: AbortSignal;
  /** Goes into every log entry about the request. */
  trace?: Record<string, unknown>;
};

/** A PNG in base64, with its size in pixels. */
export type PreviewImage = { data: string; mimeType: "image/png"; width: number; height: number };

/** `settle` receives work that has to end before the next request may begin, even if this one fails or is cancelled. */
export type PreviewRenderer = (
  request: PreviewRequest & { signal: AbortSignal },
  settle: (work: Promise<unknown>) => void,
) => Promise<PreviewImage>;

type Job = {
  request: PreviewRequest;
  renderer: PreviewRenderer;
  controller: AbortController;
  queuedAt: number;
  resolve: (image: PreviewImage) => void;
  reject: (failure: Error) => void;
};

export const cancelled = () => new Error("UI_PREVIEW_CANCELLED");
const traceOf = ({ trace, scene, state }: PreviewRequest) => ({ ...trace, scene, state });

let installed: PreviewRenderer | undefined;
let queue: Job[] = [];
let running: Job | undefined;

function cancel(job: Job): void {
  queue = queue.filter((other) => other !== job);
  job.controller.abort();
  job.reject(cancelled());
}

/** Without a renderer nothing can be drawn; a new one starts with an empty queue. */
export function setPreviewRenderer(renderer: PreviewRenderer | undefined): void {
  if (renderer === installed) return;
  installed = renderer;
  for (const job of running ? [running, ...queue] : queue) cancel(job);
}

/** Draws one picture after the other, in the order in which they were asked for. */
export function renderChatPreview(request: PreviewRequest): Promise<PreviewImage> {
  const { signal } = request;
  if (signal?.aborted) return Promise.reject(cancelled());
  const renderer = installed;
  if (!renderer) return Promise.reject(new Error("UI_PREVIEW_UNAVAILABLE: 预览宿主尚未挂载"));
  logStudio("preview.queued", traceOf(request));
  return new Promise<PreviewImage>((resolve, reject) => {
    const leave = () => signal?.removeEventListener("abort", giveUp);
    const job: Job = {
      request,
      renderer,
      controller: new AbortController(),
      queuedAt: Date.now(),
      resolve: (image) => (leave(), resolve(image)),
      reject: (failure) => (leave(), reject(failure)),
    };
    const giveUp = () => cancel(job);
    signal?.addEventListener("abort", giveUp);
    queue.push(job);
    if (!running) void drain();
  });
}

async function drain(): Promise<void> {
  for (let job = queue.shift(); job; job = queue.shift()) {
    running = job;
    await run(job);
    running = undefined;
  }
}

async function run({ request, renderer, controller, queuedAt, resolve, reject }: Job): Promise<void> {
  const { signal } = controller;
  const unsettled: Promise<unknown>[] = [];
  logStudio("preview.dequeued", { ...traceOf(request), durationMs: Date.now() - queuedAt });
  try {
    const image = await renderer({ ...request, signal }, (work) => unsettled.push(work));
    if (signal.aborted) throw cancelled();
    resolve(image);
  } catch (failure) {
    reject(failure instanceof Error ? failure : new Error(String(failure)));
  }
  await Promise.allSettled(unsettled);
}

import { systemClock, type Clock, type Timer } from "@/platform/clock";

export const FEEDBACK_FADE_MS = 180;

type FeedbackKind = "info" | "success" | "warning" | "error";

type FeedbackLifetime =
  { mode: "timed"; durationMs: number; closeButton: boolean } | { mode: "manual"; closeButton: boolean };

export interface FeedbackAction {
  key: string;
  label: string;
  emphasis?: "primary" | "secondary";
  onPress: () => void;
}

export interface FeedbackOptions {
  text: string;
  kind: FeedbackKind;
  lifetime?: FeedbackLifetime;
  actions?: FeedbackAction[];
  /** Called once, when the toast was dismissed and has left. */
  onDismiss?: () => void;
}

type QueuedOptions = FeedbackOptions & { lifetime: FeedbackLifetime };

export interface FeedbackEntry {
  readonly id: number;
  readonly options: QueuedOptions;
  readonly phase: "visible" | "leaving";
}

/** What to draw, and which of the registered hosts draws it. */
type FeedbackSnapshot = { readonly entry: FeedbackEntry | undefined; readonly host: object | undefined };

export type FeedbackController = ReturnType<typeof createFeedbackController>;

/** A queue of toasts that shows one at a time. It draws nothing: hosts register and draw what the snapshot names. */
export function createFeedbackController(clock: Clock = systemClock) {
  let lastId = 0;
  let queue: FeedbackEntry[] = [];
  let hosts: { host: object; priority: number }[] = [];
  let snapshot: FeedbackSnapshot = { entry: undefined, host: undefined };
  const listeners = new Set<() => void>();

  // One timer for the front entry: first for its lifetime, then for its fade.
  let countdown: Timer | undefined;
  let trackedId: number | undefined;
  let remaining: number | undefined;
  let startedAt = 0;

  function startCountdown(milliseconds: number, job: () => void): void {
    startedAt = clock.now();
    countdown = clock.setTimeout(() => {
      countdown = undefined;
      job();
    }, milliseconds);
  }

  function stopCountdown(): void {
    clock.clearTimeout(countdown);
    countdown = undefined;
  }

  function frontHost(): object | undefined {
    const highest = Math.max(...hosts.map(({ priority }) => priority));
    return hosts.findLast(({ priority }) => priority === highest)?.host;
  }

  function publish(): void {
    const host = frontHost();
    const entry = queue[0];
    if (entry?.id !== trackedId) {
      stopCountdown();
      trackedId = entry?.id;
      remaining = undefined;
    }
    if (entry?.phase === "visible" && entry.options.lifetime.mode === "timed") {
      // The lifetime only runs while someone can see the toast.
      if (!host && countdown !== undefined) {
        stopCountdown();
        remaining = Math.max(0, (remaining ?? 0) - (clock.now() - startedAt));
      } else if (host && countdown === undefined) {
        remaining ??= entry.options.lifetime.durationMs;
        startCountdown(remaining, () => dismiss(entry.id));
      }
    }
    snapshot = { entry, host };
    [...listeners].forEach((listener) => listener());
  }

  const find = (id: number) => queue.find((entry) => entry.id === id);

  function replace(entry: FeedbackEntry): void {
    queue = queue.map((queued) => (queued.id === entry.id ? entry : queued));
  }

  function remove(id: number): void {
    if (!find(id)) return;
    queue = queue.filter((entry) => entry.id !== id);
    publish();
  }

  function dismiss(id: number): void {
    const entry = find(id);
    if (!entry || entry.phase === "leaving") return;
    const leave = () => {
      const { onDismiss } = find(id)?.options ?? {};
      remove(id);
      onDismiss?.();
    };
    if (entry !== queue[0]) return leave();
    stopCountdown();
    replace({ ...entry, phase: "leaving" });
    startCountdown(FEEDBACK_FADE_MS, leave);
    publish();
  }

  return {
    show(options: QueuedOptions): number {
      const { lifetime } = options;
      if (lifetime.mode === "timed" && !(lifetime.durationMs > 0)) {
        throw new Error("自动消失的气泡必须提供正数显示时长");
      }
      const entry: FeedbackEntry = { id: ++lastId, options, phase: "visible" };
      queue = [...queue, entry];
      publish();
      return entry.id;
    },
    dismiss,
    update(id: number, options: Partial<FeedbackOptions>): void {
      const entry = find(id);
      if (!entry) return;
      const lifetime = options.lifetime ?? entry.options.lifetime;
      replace({ ...entry, options: { ...entry.options, ...options, lifetime } });
      publish();
    },
    /** Removes the toast at once, without a fade and without calling `onDismiss`. */
    remove,
    clear(): void {
      queue = [];
      publish();
    },
    /** The host with the highest priority draws, so that a toast stands above whatever is in front. */
    attachHost(host: object, priority: number): () => void {
      const registration = { host, priority };
      hosts = [...hosts, registration];
      publish();
      return () => {
        hosts = hosts.filter((attached) => attached !== registration);
        publish();
      };
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    /** The same object until the next change. */
    getSnapshot: () => snapshot,
  };
}

export const feedback = createFeedbackController();

const DEFAULT_LIFETIMES: Record<FeedbackKind, FeedbackLifetime> = {
  info: { mode: "timed", durationMs: 2500, closeButton: false },
  success: { mode: "timed", durationMs: 2000, closeButton: false },
  warning: { mode: "timed", durationMs: 5000, closeButton: true },
  error: { mode: "timed", durationMs: 5000, closeButton: true },
};

let awaited: { text: string; tell: (id: number) => void } | undefined;

/** Calls `tell` with the id of the next toast, if that toast has exactly this text. */
export function onNextFeedback(text: string, tell: (id: number) => void): void {
  awaited = { text, tell };
}

let latest: { id: number; text: string; kind: FeedbackKind } | undefined;

/** Shows a toast; one with actions stays until it is dismissed. */
export function showFeedback(options: FeedbackOptions): number {
  const { text, kind, actions, onDismiss } = options;
  // A repeated failure replaces its earlier toast instead of queueing behind it.
  if (latest?.text === text && latest.kind === kind) feedback.remove(latest.id);
  const lifetime: FeedbackLifetime = actions?.length ? { mode: "manual", closeButton: true } : DEFAULT_LIFETIMES[kind];
  const id = feedback.show({ ...options, lifetime: options.lifetime ?? lifetime });
  latest = actions || onDismiss ? undefined : { id, text, kind };
  if (awaited?.text === text) awaited.tell(id);
  awaited = undefined;
  return id;
}

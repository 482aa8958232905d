/*
 * Runs studio tools one call at a time or side by side, and publishes what each is doing. A call
 * hands its tool a report function, which fills the activity map and wakes the listeners, and a
 * follow function, which ties the call to an editor. An abort from the caller or the followed
 * editor stops the call's own controller and removes its activity.
 */
import { logStudio } from "@/core/logs/studioLogs";
import { textsOf } from "@/core/shared/json";
import { textOfFailure } from "@/core/shared/text";
import { systemClock } from "@/platform/clock";
import { StudioSessions, type PreviewTarget, type StudioEditor } from "./StudioSessions";
import type { StudioToolResult } from "./toolContract";
import { runTool, type ToolCall } from "./tools";

export type StudioActivity = {
  sessionId: string;
  requestId: string;
  tool: string;
  phase: string;
  startedAt: number;
  components: string[];
  scene?: string;
  state?: string;
};

/** Serves a studio: runs the tools that it calls, and tells the screens what they are busy with. */
export class ClientStudio extends StudioSessions {
  /**
   * Keyed by an object made for each call, so calls with equal request ids stay apart. Setting an
   * existing key keeps its place, which is why getActivity finds the call that began last.
   */
  private readonly activities = new Map<object, StudioActivity>();
  private readonly listeners = new Set<() => void>();
  private localCalls = 0;

  readonly subscribeActivity = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  /** Of several running calls, the one that began to report last. */
  readonly getActivity = (): StudioActivity | undefined => [...this.activities.values()].at(-1);

  /** Runs a tool. Whatever goes wrong is an answer for the designer, never an exception. */
  async call(
    sessionId: string,
    tool: string,
    given: Record<string, unknown>,
    signal: AbortSignal,
    requestId?: string,
  ): Promise<StudioToolResult> {
    const trace = { scope: this.diagnosticScope, sessionId, requestId, tool };
    const startedAt = systemClock.now();
    const key = {};
    const controller = new AbortController();
    const cancel = () => {
      controller.abort();
      this.endActivity(key);
    };
    // Without a request id the first such call is shown as "local:1"; the trace keeps the id as
    // given.
    const activityId = requestId ?? `local:${++this.localCalls}`;
    const components = textsOf(given.components);
    const report = (phase: string, target: Partial<PreviewTarget> = {}) => {
      // A late report from a cancelled call would otherwise put its activity back.
      if (controller.signal.aborted) return;
      const { scene, state } = target;
      const now = this.activities.get(key);
      if (now && now.phase === phase && now.scene === scene && now.state === state) return;
      const own = { sessionId, requestId: activityId, tool, components };
      this.activities.set(key, { ...own, phase, startedAt: systemClock.now(), scene, state });
      this.notify();
    };

    logStudio("tool.started", trace);
    let editor: StudioEditor | undefined;
    // Only the latest editor counts, so the listener moves with it.
    const follow = (one: StudioEditor) => {
      editor?.controller.signal.removeEventListener("abort", cancel);
      editor = one;
      if (one.controller.signal.aborted) cancel();
      else one.controller.signal.addEventListener("abort", cancel);
    };
    signal.addEventListener("abort", cancel);
    // An already aborted signal fires no event, hence the direct check.
    if (signal.aborted) cancel();
    const call: ToolCall = { studio: this, sessionId, given, signal: controller.signal, trace, report, follow };
    try {
      // The await keeps a rejection inside this try.
      return await runTool(tool, call);
    } catch (failure) {
      return { isError: true, content: [{ type: "text", text: textOfFailure(failure) }] };
    } finally {
      signal.removeEventListener("abort", cancel);
      editor?.controller.signal.removeEventListener("abort", cancel);
      this.endActivity(key);
      logStudio("tool.finished", { ...trace, durationMs: systemClock.now() - startedAt });
    }
  }

  private endActivity(key: object): void {
    // Notifies only if an entry was removed, so cancelling and then finishing wakes the listeners
    // once.
    if (this.activities.delete(key)) this.notify();
  }

  private notify(): void {
    // Iterates over a copy, so listeners may subscribe or leave meanwhile.
    for (const listener of [...this.listeners]) listener();
  }
}

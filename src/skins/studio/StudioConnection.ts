/*
 * Keeps a WebSocket to a studio and lets that studio work on the sessions of a ClientStudio.
 * connect() drops the former link and greets the studio with a hello; the studio's welcome makes
 * the phase connected, and until then a request to open an editor or call a tool is a protocol
 * error. Such requests run under an AbortController filed by request id, so that a cancel frame,
 * an environment error or the end of the link can stop them. The status is replaced as a whole,
 * and subscribers are told to read it again.
 */
import { LOOM_UI_VERSION, UI_PROTOCOL_VERSION } from "@ostrel/loom-ui";
import { logStudio } from "@/core/logs/studioLogs";
import { textOfFailure } from "@/core/shared/text";
import { systemClock } from "@/platform/clock";
import type { ClientStudio } from "./ClientStudio";
import { STUDIO_PROTOCOL, type StudioAnswer, type StudioRequest } from "./toolContract";

type StudioConnectionStatus = {
  readonly phase: "disconnected" | "connecting" | "connected" | "failed";
  /** Given by the studio's welcome. */
  readonly clientId: string;
  readonly error: "" | "UI_CONNECTION" | "UI_PROTOCOL" | "UI_ENVIRONMENT";
};

export const noConnection: StudioConnectionStatus = { phase: "disconnected", clientId: "", error: "" };

/** On a dead network, the close of a socket is never reported: the next connection waits for it no longer than this. */
const CLOSE_PATIENCE_MS = 3_000;

/** The device's end of the link to a studio. It never reconnects by itself: that is its owner's business. */
export class StudioConnection {
  private socket?: WebSocket;
  /**
   * Settles once the sockets that disconnect() closed have reported their close or used up their
   * patience.
   */
  private closed: Promise<unknown> = Promise.resolve();
  private readonly running = new Map<string, AbortController>();
  private readonly listeners = new Set<() => void>();
  private status = noConnection;

  constructor(private readonly studio: ClientStudio) {}

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  readonly getSnapshot = (): StudioConnectionStatus => this.status;

  connect(url: string, token: string): void {
    // Runs before the arguments are checked, so a refused address or token still ends the former
    // link and leaves the phase at disconnected.
    this.disconnect();
    if (!/^wss?:\/\/\S+$/.test(url) || !token.trim()) throw new Error("UI_CONNECTION");
    this.change({ phase: "connecting", clientId: "", error: "" });
    let socket: WebSocket;
    try {
      socket = new WebSocket(url);
    } catch (failure) {
      this.change({ phase: "failed", clientId: "", error: "UI_CONNECTION" });
      throw failure;
    }
    this.log("connection.connecting");
    this.socket = socket;
    const isCurrent = () => this.socket === socket;
    // Read now, while it covers former sockets alone: a later disconnect() adds this socket to it.
    const earlier = this.closed;
    const send = (frame: StudioAnswer) => {
      if (isCurrent() && socket.readyState === WebSocket.OPEN) socket.send(JSON.stringify(frame));
    };

    socket.onopen = async () => {
      // This socket may open while an earlier one is still closing. send() checks again after the
      // wait, as this socket may have been replaced by then.
      await earlier;
      const { definition, capabilities } = this.studio.runtime;
      send({
        type: "hello",
        token: token.trim(),
        execution: "client",
        studioProtocol: STUDIO_PROTOCOL,
        loomUIVersion: LOOM_UI_VERSION,
        protocolVersion: UI_PROTOCOL_VERSION,
        presentationVersion: definition.version,
        screenshot: capabilities.screenshot === true,
      });
    };
    // Messages aren't queued: while one handler awaits a long tool call, the next message already
    // runs its own receive(). That is how a tool_cancel reaches a call in progress.
    socket.onmessage = async ({ data }) => {
      if (!isCurrent()) return;
      try {
        await this.receive(JSON.parse(String(data)) as StudioRequest, send);
      } catch (failure) {
        this.log("connection.protocol.failed", { error: textOfFailure(failure) });
        if (!isCurrent()) return;
        // Set before the close, because onclose keeps a failed phase and turns any other into
        // disconnected.
        this.change({ phase: "failed", error: "UI_PROTOCOL" });
        socket.close();
      }
    };
    socket.onerror = () => {
      this.log("connection.error", { error: "WebSocket error" });
      if (isCurrent()) this.change({ phase: "failed", error: "UI_CONNECTION" });
    };
    socket.onclose = ({ code, reason }) => {
      this.log("connection.closed", { error: `code=${code || 0} reason=${reason ?? ""}` });
      // After disconnect() the socket is no longer current, and its calls and sessions have
      // already been ended. Going on here would reset the sessions of the next link.
      if (!isCurrent()) return;
      this.endCalls();
      this.studio.reset();
      this.socket = undefined;
      this.change({ phase: this.status.phase === "failed" ? "failed" : "disconnected" });
    };
  }

  disconnect(): void {
    this.log("connection.disconnect");
    this.endCalls();
    this.studio.reset();
    const { socket } = this;
    this.socket = undefined;
    if (socket && socket.readyState !== WebSocket.CLOSED) {
      const ending = new Promise<void>((resolve) => {
        const timer = systemClock.setTimeout(resolve, CLOSE_PATIENCE_MS);
        socket.addEventListener("close", () => {
          systemClock.clearTimeout(timer);
          resolve();
        });
      });
      // Adds to the former wait instead of replacing it: after two quick reconnects, the third
      // socket waits for the first as well as the second.
      this.closed = Promise.all([this.closed, ending]);
      socket.close();
    }
    this.change(noConnection);
  }

  private async receive(request: StudioRequest, send: (frame: StudioAnswer) => void): Promise<void> {
    switch (request.type) {
      case "welcome":
        this.log("connection.connected", { sessionId: request.clientId });
        return this.change({ phase: "connected", clientId: request.clientId, error: "" });
      case "environment_error":
        // The map isn't cleared here: the aborted calls remove their own entries when they end.
        for (const controller of this.running.values()) controller.abort();
        return this.change({ phase: "failed", error: "UI_ENVIRONMENT" });
      case "editor_close":
        return this.studio.close(request.sessionId);
      case "tool_cancel":
        return this.running.get(request.requestId)?.abort();
    }
    if (this.status.phase !== "connected") throw new Error("UI_PROTOCOL");
    if (request.type === "editor_open") return this.open(request, send);
    if (request.type !== "tool_call") throw new Error("UI_PROTOCOL");

    const { requestId, sessionId, name } = request;
    const { signal, end } = this.begin(requestId);
    // The id is freed on success and failure alike. A rejection goes on to the message handler,
    // which fails the link, whereas open() answers with an error result and keeps it.
    const result = await this.studio.call(sessionId, name, request.arguments ?? {}, signal, requestId).finally(end);
    if (signal.aborted) return;
    send({ type: "tool_result", requestId, result });
    this.log("tool.response.sent", { tool: name });
  }

  private async open(
    { requestId, sessionId }: { requestId: string; sessionId: string },
    send: (frame: StudioAnswer) => void,
  ): Promise<void> {
    const { signal, end } = this.begin(requestId);
    this.log("editor.prepare.started", { requestId, sessionId });
    try {
      await this.studio.getDraft(sessionId, signal);
      this.log("editor.prepare.completed", { requestId, sessionId });
      if (!signal.aborted) send({ type: "tool_result", requestId, result: { content: [] } });
    } catch (failure) {
      this.log("editor.prepare.failed", { requestId, error: textOfFailure(failure) });
      if (!signal.aborted) send({ type: "tool_result", requestId, result: { isError: true, content: [] } });
    } finally {
      end();
    }
  }

  private begin(requestId: string) {
    const controller = new AbortController();
    this.running.set(requestId, controller);
    const end = () => {
      // A repeated id replaces the entry in the map. The comparison keeps the end of the earlier
      // call from removing the later one, which could then no longer be cancelled.
      if (this.running.get(requestId) === controller) this.running.delete(requestId);
    };
    return { signal: controller.signal, end };
  }

  private endCalls(): void {
    for (const controller of this.running.values()) controller.abort();
    this.running.clear();
  }

  private change(values: Partial<StudioConnectionStatus>): void {
    this.status = { ...this.status, ...values };
    for (const listener of [...this.listeners]) listener();
  }

  private log(stage: string, fields: Record<string, unknown> = {}): void {
    logStudio(stage, { scope: this.studio.diagnosticScope, ...fields });
  }
}

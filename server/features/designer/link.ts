/*
 * Pairs a device with a skin and runs the designer's tools on it over a websocket. `pair` gives
 * out a token, the device sends it back in a "hello" frame, and `greet` attaches the socket to the
 * pairing. `callTool` then sends a request and waits until the frame with the same request id
 * settles its promise. The pairing outlives its socket: a lost connection rejects the pending
 * calls but leaves the token valid, so the device can greet again.
 */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { Code } from "@connectrpc/connect";
import { WebSocketServer, type WebSocket } from "ws";
import type {
  StudioAnswer,
  StudioRequest,
  StudioToolArguments,
  StudioToolName,
  StudioToolResult,
  StudioTools,
} from "@/skins/studio/toolContract";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal } from "../../feature";

const POLICY_VIOLATION = 1008;

/** A device's right to edit one skin, until another device takes over. */
type Pairing = {
  account: Account;
  skinId: string;
  token: string;
  socket?: WebSocket;
  /** The versions for which the device has prepared the skin; undefined until it has. */
  prepared?: { presentationVersion: string; compilerVersion: string };
  /**
   * Calls that wait for an answer, by request id.
   */
  calls: Map<string, { resolve: (result: StudioToolResult) => void; reject: (failure: Error) => void }>;
};

const pairings = keptWith((_server: Companion) => new Map<string, Pairing>());

export const STUDIO_PATH = "/skin-studio";

const findPairing = (server: Companion, skinId: string) =>
  [...pairings(server).values()].find((pairing) => pairing.skinId === skinId);

export const isLinked = (server: Companion, skinId: string) => findPairing(server, skinId)?.socket !== undefined;

function forget(server: Companion, pairing: Pairing): void {
  // From here on the old token finds nothing. Calls still waiting on the old socket are rejected
  // by its close handler, which holds on to the pairing itself.
  pairings(server).delete(pairing.token);
  pairing.socket?.close(POLICY_VIOLATION, "replaced");
}

/**
 * Pairs a device with a skin. A device that was paired before sends its `previous` token; the call fails when another
 * device has taken over.
 */
export function pair(server: Companion, account: Account, skinId: string, previous: string, isRunning: boolean) {
  const current = findPairing(server, skinId);
  if (current && current.token === previous) {
    // The same device returns and keeps its token, but it must prepare the skin again before
    // `requireDevice` lets a run begin.
    current.prepared = undefined;
    return current.token;
  }
  if (current && previous) throw refusal("skinStudio.connectionChanged", Code.FailedPrecondition);
  // A newcomer may take over an idle skin, or one whose device has lost its connection, but not
  // one in the middle of a run.
  if (current?.socket && isRunning) throw refusal("skinStudio.busy", Code.AlreadyExists);
  if (current) forget(server, current);
  const token = previous || crypto.randomUUID();
  pairings(server).set(token, { account, skinId, token, calls: new Map() });
  return token;
}

/** The pairing with this token; fails when the skin is paired with another device, or with none. */
export function requirePairing(server: Companion, skinId: string, token: string): Pairing {
  const pairing = findPairing(server, skinId);
  if (pairing && pairing.token !== token) throw refusal("skinStudio.connectionChanged", Code.FailedPrecondition);
  if (!pairing) throw refusal("skinStudio.environmentUnavailable", Code.FailedPrecondition);
  return pairing;
}

export function requireDevice(server: Companion, skinId: string, token: string): void {
  const { socket, prepared } = requirePairing(server, skinId, token);
  // The socket shows that the device is there, `prepared` that it has the skin ready; a run needs
  // both.
  if (!socket || !prepared) throw refusal("skinStudio.environmentUnavailable", Code.FailedPrecondition);
}

/** Breaks off the links of the account's devices, as a lost network does. */
export const cutLinks = (server: Companion, account: Account) => {
  // The pairings stay, so the devices can link again with the tokens they have.
  for (const pairing of pairings(server).values()) if (pairing.account === account) pairing.socket?.terminate();
};

const send = (socket: WebSocket, frame: StudioRequest) => socket.send(JSON.stringify(frame));

export type ToolOutcome<Name extends StudioToolName> = StudioTools[Name]["gives"];

/** Runs a tool on the device that is paired with the skin. Rejects with what the tool says when it fails. */
export async function callTool<Name extends StudioToolName>(
  server: Companion,
  { skinId, sessionId, signal }: { skinId: string; sessionId: string; signal: AbortSignal },
  name: Name,
  given: StudioToolArguments<Name>,
): Promise<ToolOutcome<Name>> {
  const pairing = findPairing(server, skinId);
  const { socket, calls } = pairing ?? {};
  if (!socket || !calls) throw new Error("The device has gone");
  const requestId = crypto.randomUUID();
  // Tells the device to stop, then rejects at once without waiting for it. An answer that still
  // arrives finds no entry in `calls` and is ignored.
  const cancel = () => {
    send(socket, { type: "tool_cancel", requestId });
    calls.get(requestId)?.reject(new Error("Stopped"));
  };
  const { content, isError } = await new Promise<StudioToolResult>((resolve, reject) => {
    calls.set(requestId, { resolve, reject });
    // An abort that came earlier wouldn't fire this listener. `step` checks the signal just
    // before, with nothing awaited in between.
    signal.addEventListener("abort", cancel);
    const values = given as Record<string, unknown>;
    send(socket, { type: "tool_call", requestId, sessionId, name, arguments: values });
  }).finally(() => {
    // Runs on success, failure and cancelling alike. Without it, entries and listeners would pile
    // up over the many calls of one run.
    calls.delete(requestId);
    signal.removeEventListener("abort", cancel);
  });
  // The first content item carries the whole answer: JSON on success, the error message when
  // `isError` is set.
  const [first] = content;
  const text = first?.type === "text" ? first.text : "";
  if (isError) throw new Error(text);
  return JSON.parse(text) as ToolOutcome<Name>;
}

/** The studio's own websocket. */
export function createStudioLink(server: Companion) {
  const sockets = new WebSocketServer({ noServer: true });

  function greet(socket: WebSocket, token: string): Pairing | undefined {
    const pairing = pairings(server).get(token);
    if (!pairing) {
      socket.close(POLICY_VIOLATION, "unauthenticated");
      return undefined;
    }
    // One socket per pairing: a device that links again replaces its older connection.
    pairing.socket?.terminate();
    pairing.socket = socket;
    send(socket, { type: "welcome", clientId: crypto.randomUUID() });
    return pairing;
  }

  sockets.on("connection", (socket) => {
    let pairing: Pairing | undefined;
    socket.on("error", (failure) => console.error("studio websocket failed", failure.message));
    socket.on("message", (data) => {
      const frame = JSON.parse(String(data)) as StudioAnswer;
      // Until a valid "hello" has come, `pairing` is undefined and other frames have no effect.
      if (frame.type === "hello") pairing = greet(socket, frame.token);
      else pairing?.calls.get(frame.requestId)?.resolve(frame.result);
    });
    socket.on("close", () => {
      // The close event of a replaced socket comes after `greet` has stored the new one, and must
      // not clear it.
      if (pairing?.socket !== socket) return;
      pairing.socket = undefined;
      for (const { reject } of pairing.calls.values()) reject(new Error("The device has gone"));
    });
  });

  return {
    // With `noServer`, the library leaves it to the caller to emit "connection" after the upgrade.
    accept: (request: IncomingMessage, socket: Duplex, head: Buffer) =>
      sockets.handleUpgrade(request, socket, head, (opened) => sockets.emit("connection", opened, request)),
    close() {
      for (const socket of sockets.clients) socket.terminate();
    },
  };
}

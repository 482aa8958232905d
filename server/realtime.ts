/*
 * Runs the websocket side of the local server. A socket must first say hello with a token, which
 * ties it to a session in the connected map; after that, its messages go to the handler that a
 * feature has registered for their type. Answers and pushes leave through send. Both directions
 * pass through withFaults, where tests can drop, delay or repeat a message.
 */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { setTimeout as sleep } from "node:timers/promises";
import { WebSocketServer, type WebSocket } from "ws";
import { parseRecord } from "@/core/shared/json";
import type { Account } from "./account";
import type { Companion, Content } from "./companion";
import type { Feature } from "./feature";
import type { Session } from "./sessions";

const POLICY_VIOLATION = 1008;

/** The realtime websocket: frames of `{ type, content }`, of which only the content's own type counts. */
export function createRealtime(server: Companion, features: Feature[]) {
  // All features share one table, so if two handle the same type, the later one wins.
  const messages: NonNullable<Feature["messages"]> = Object.assign({}, ...features.map((feature) => feature.messages));
  // Opens no port of its own: the HTTP server has to pass its upgrade requests to accept.
  const sockets = new WebSocketServer({ noServer: true });
  const connected = new Map<WebSocket, Session>();

  /** Ends a session. After "unauthenticated" the app signs in again by itself; after "session_replaced" it mustn't. */
  function end(socket: WebSocket, code: NonNullable<Session["ended"]>) {
    // Taken off the map first, so nothing more is pushed to it. The error is sent directly, past
    // the faults.
    connected.delete(socket);
    socket.send(frame({ type: "error", code }));
    socket.close(POLICY_VIOLATION, code);
  }

  function greet(socket: WebSocket, { access_token: token, client }: Content) {
    const session = server.sessions.find(String(token));
    if (!session || session.ended) return end(socket, session?.ended ?? "unauthenticated");
    const caller = { server, account: session.account };
    connected.set(socket, session);
    // A hello without a language keeps the one already known.
    session.account.language = (client as { language?: string } | undefined)?.language ?? session.account.language;
    // Sockets whose sessions have ended in the meantime are told so now. Removing entries from a
    // Map while walking through it is allowed.
    for (const [other, { ended }] of connected) if (ended) end(other, ended);
    send(socket, {
      type: "sync_ready",
      latest_revision: session.account.ledger.revision,
      ...Object.assign({}, ...features.map((feature) => feature.greeting?.(caller))),
    });
  }

  function receive(socket: WebSocket, content: Content) {
    const session = connected.get(socket);
    // Noted before any check, so refused and unknown messages are on record too.
    server.note(content.type, session?.account.id ?? "", content);
    if (content.type === "hello") return greet(socket, content);
    if (!session || session.ended) return end(socket, session?.ended ?? "unauthenticated");
    const handle = messages[content.type];
    // Caught where the message came in: the failure is logged and the connection stays open.
    if (!handle) throw new Error("The local server doesn't know this message");
    handle(content, { server, account: session.account }, (answer) => send(socket, answer));
  }

  function send(socket: WebSocket, content: Content) {
    withFaults(content.type, socket, () => {
      // Checked at the moment of sending, because a delayed message may outlive its socket.
      if (socket.readyState === socket.OPEN) socket.send(frame(content));
    });
  }

  function withFaults(at: string, socket: WebSocket, pass: () => void) {
    // Outgoing messages are looked up by their type, incoming ones with "client." before it, as in
    // "client.hello".
    const fault = server.faults.take(at);
    if (fault?.does === "drop") return;
    // The timer doesn't keep the process alive. Messages that come later aren't held back, so they
    // can overtake this one.
    if (fault?.does === "delay") return void sleep(fault.ms, undefined, { ref: false }).then(pass);
    pass();
    if (fault?.does === "repeat") pass();
    // The message has taken effect by now, and then the connection is cut.
    if (fault?.does === "lose_answer") socket.terminate();
  }

  sockets.on("connection", (socket) => {
    socket.on("close", () => connected.delete(socket));
    socket.on("error", (failure) => console.error("websocket failed", failure.message));
    socket.on("message", (data) => {
      const { content } = (parseRecord(String(data)) ?? {}) as { content?: Content };
      // Frames without content are ignored, and the socket stays open.
      if (!content) return;
      withFaults(`client.${content.type}`, socket, () => {
        try {
          receive(socket, content);
        } catch (failure) {
          console.error(`The message "${content.type}" failed`, failure);
        }
      });
    });
  });

  // An account can have several sockets. The result is a new array, so closing sockets while going
  // through it is harmless.
  const socketsOf = (account: Account) =>
    [...connected].filter(([, session]) => session.account === account && !session.ended).map(([socket]) => socket);
  // Lets the rest of the server push to an account. Without a live socket for it, nothing is sent
  // or kept.
  server.tell = (account, content) => socketsOf(account).forEach((socket) => send(socket, content));

  return {
    accept: (request: IncomingMessage, socket: Duplex, head: Buffer) =>
      sockets.handleUpgrade(request, socket, head, (opened) => sockets.emit("connection", opened, request)),
    /** Without a code the connection breaks off, as it does when a phone loses its network. */
    closeSockets(account: Account, code?: number, reason?: string) {
      for (const socket of socketsOf(account)) {
        if (code) socket.close(code, reason);
        else socket.terminate();
      }
    },
    close() {
      // Goes through all open sockets, including those that haven't said hello and so aren't in
      // the connected map.
      for (const socket of sockets.clients) socket.terminate();
    },
  };
}

const frame = (content: Content) => JSON.stringify({ type: "event", content });

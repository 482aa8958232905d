/*
 * Pairs a being with a terminal and keeps the messages between them; the server plays the
 * terminal's side from a fixed conversation. A pairing code is offered first and then exchanged
 * for a connection. Connections and their messages are held per account outside the ledger, while
 * the being's record describes just the open connection and is written again after each message.
 */
import { randomInt } from "node:crypto";
import { setTimeout as sleep } from "node:timers/promises";
import { create } from "@bufbuild/protobuf";
import { Code } from "@connectrpc/connect";
import { OstrelBridgeMessageSchema, type OstrelBridgeMessage } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { requireBeing } from "./beings";
import { publishSettings } from "./clientSettings";

interface Terminal {
  agentName: string;
  terminalLabel: string;
}

/**
 * closedAt is 0 while the connection is open, and the searches for an open one rely on that.
 */
interface Connection extends Terminal {
  id: string;
  beingId: string;
  createdAt: number;
  closedAt: number;
  messages: OstrelBridgeMessage[];
}

const CONNECTIONS_PER_PAGE = 50;
const MESSAGES_PER_PAGE = 200;
const CODE_LIFETIME_MS = 10 * 60_000;

export const defaultBridgePrompts = {
  codex: "A message from the being that you work for. Answer it in a few sentences.",
  mcp: "A message from a tool. Tell the user what matters about it.",
};

/** A sample conversation between a being and the terminal that this server plays. */
const SMALL_TALK: [direction: "to_being" | "to_terminal", prompt: string][] = [
  ["to_being", "I'm in the project folder. What shall I look at first?"],
  ["to_terminal", "Run the tests, please, and tell me which one is the slowest."],
  ["to_being", "All 212 pass. The slowest is `import.test.ts`: 3.4 s, most of it reading a ZIP file."],
];

export const LOCAL_TERMINAL: Terminal = { agentName: "Codex", terminalLabel: "studio" };

/**
 * Kept by server and not by account, because registerBridgeTerminal offers codes without an
 * account.
 */
const codesOf = keptWith((_server: Companion) => new Map<string, Terminal & { expiresAt: number }>());

/** The newest first. */
const connectionsOf = keptWith((_account: Account): Connection[] => []);

/** Gives the code with which a being is paired with the terminal, once. */
export function offerTerminal(server: Companion, { agentName, terminalLabel }: Terminal) {
  // randomInt leaves out its upper bound, so codes run from 100000 to 999999 and have six digits
  // without padding.
  const pairingCode = String(randomInt(100_000, 1_000_000));
  const expiresAt = Date.now() + CODE_LIFETIME_MS;
  codesOf(server).set(pairingCode, { agentName, terminalLabel, expiresAt });
  return { pairingCode, expiresAt };
}

/** The being's record names its open connection; each change of it reaches the devices. */
function publishConnection(account: Account, { id, beingId, agentName, terminalLabel, closedAt }: Connection): bigint {
  // The messages aren't part of this, but updatedAt is taken anew at each call, so the record is
  // renewed when relay has added one.
  const open = JSON.stringify({ id, agentName, terminalLabel, status: "connected", updatedAt: Date.now() });
  const being = requireBeing(account, beingId);
  return account.change((write) => write.put("beings", { ...being, ostrel_bridge: closedAt ? "" : open }));
}

function close(account: Account, connection: Connection): bigint {
  // Set before publishing, because publishConnection decides by closedAt what it writes.
  connection.closedAt = Date.now();
  return publishConnection(account, connection);
}

function relay(server: Companion, account: Account, beingId: string, direction: string, prompt: string): void {
  const connection = connectionsOf(account).find((one) => one.beingId === beingId && !one.closedAt);
  if (!connection) throw new Error("No terminal is connected");
  const { messages } = connection;
  // Messages are only appended, so the sequences run 1, 2, 3 without gaps and
  // listOstrelBridgeMessages can page by them.
  const place = { id: server.newId(), sequence: BigInt(messages.length + 1), createdAt: BigInt(Date.now()) };
  messages.push(create(OstrelBridgeMessageSchema, { ...place, direction, prompt }));
  publishConnection(account, connection);
}

async function playTerminal(server: Companion, account: Account, connection: Connection): Promise<void> {
  for (const [direction, prompt] of SMALL_TALK) {
    // With ref false, the waiting timer doesn't keep the process alive.
    await sleep(2_000, undefined, { ref: false });
    // The connection may have been closed during the wait. relay looks up the being's open
    // connection itself, so without this check it would throw, or write into a newer connection of
    // the same being.
    if (connection.closedAt) return;
    relay(server, account, connection.beingId, direction, prompt);
  }
}

function requireConnection(account: Account, beingId: string, connectionId: string): Connection {
  const connection = connectionsOf(account).find(({ id }) => id === connectionId);
  // An unknown id leaves connection undefined, so this one test covers both a missing connection
  // and one that belongs to another being.
  if (connection?.beingId !== beingId) throw refusal("bridge.notFound", Code.NotFound);
  return connection;
}

export const bridge: Feature = {
  openCalls: {
    registerBridgeTerminal(terminal, { server }) {
      const { pairingCode, expiresAt } = offerTerminal(server, terminal);
      return { terminalToken: server.newId(), pairingCode, pairingExpiresAt: BigInt(expiresAt) };
    },
  },
  calls: {
    connectOstrelBridge({ beingId, pairingCode }, { server, account }) {
      const terminal = codesOf(server).get(pairingCode);
      // A used or expired code doesn't work again, so developers always get a new one in the console.
      server.print(`A terminal's next code: ${offerTerminal(server, terminal ?? LOCAL_TERMINAL).pairingCode}`);
      if (!terminal || terminal.expiresAt < Date.now()) throw refusal("bridge.codeInvalid");
      // Comes before the code is deleted, so a wrong being id doesn't use the code up.
      requireBeing(account, beingId);
      codesOf(server).delete(pairingCode);
      const connections = connectionsOf(account);
      // Both the closing and the new connection write the same field of the being, so the closing
      // must come first. It also leaves the being with one open connection, the one that relay
      // will find.
      for (const one of connections) if (one.beingId === beingId && !one.closedAt) close(account, one);
      const { agentName, terminalLabel } = terminal;
      const times = { createdAt: Date.now(), closedAt: 0 };
      const connection = { id: server.newId(), beingId, agentName, terminalLabel, ...times, messages: [] };
      connections.unshift(connection);
      // Not awaited. It begins with a wait of two seconds, so the connection is published before
      // its first message.
      void playTerminal(server, account, connection);
      return { requiredRevision: publishConnection(account, connection) };
    },
    disconnectOstrelBridge: ({ beingId, connectionId }, { account }) => ({
      requiredRevision: close(account, requireConnection(account, beingId, connectionId)),
    }),
    listOstrelBridgeConnections({ beingId, beforeId }, { account }) {
      const connections = connectionsOf(account).filter((connection) => connection.beingId === beingId);
      // The page starts after beforeId: if that is at index 49, the page holds 50 to 99. An
      // unknown id gives -1 + 1, which is the first page again.
      const start = beforeId ? connections.findIndex(({ id }) => id === beforeId) + 1 : 0;
      return {
        connections: connections
          .slice(start, start + CONNECTIONS_PER_PAGE)
          .map(({ id, agentName, terminalLabel, createdAt, closedAt }) => ({
            id,
            agentName,
            terminalLabel,
            createdAt: BigInt(createdAt),
            closedAt: BigInt(closedAt),
          })),
      };
    },
    listOstrelBridgeMessages({ beingId, connectionId, afterSequence }, { account }) {
      const { messages } = requireConnection(account, beingId, connectionId);
      // The messages are in order of sequence, so a caller with a full page gets the next one by
      // passing the last sequence it received.
      const newer = messages.filter(({ sequence }) => sequence > afterSequence);
      return { messages: newer.slice(0, MESSAGES_PER_PAGE) };
    },
    setOstrelBridgePrompts({ codex, mcp }, { server, account }) {
      // An empty text falls back to the default. Both prompts go out together, because
      // publishSettings replaces the whole section.
      const prompts = { codex: codex || defaultBridgePrompts.codex, mcp: mcp || defaultBridgePrompts.mcp };
      publishSettings(server, { ostrelBridgePrompts: prompts }, account);
      return {};
    },
  },
};

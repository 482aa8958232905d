import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { buffer } from "node:stream/consumers";
import { setTimeout as sleep } from "node:timers/promises";
import type { StoredFile } from "./account";
import type { Companion } from "./companion";
import type { Control } from "./control";
import type { Fault } from "./faults";
import type { Caller, Feature } from "./feature";
import { signedIn } from "./rpc";

/** Downloads, uploads and the control interface. Everything else goes to `calls`. */
export function createHttpHandler(server: Companion, features: Feature[], control: Control, calls: RequestListener) {
  const downloads: NonNullable<Feature["downloads"]> = Object.assign({}, ...features.map((one) => one.downloads));
  const publicFiles: NonNullable<Feature["publicFiles"]> = Object.assign({}, ...features.map((one) => one.publicFiles));
  const uploads: NonNullable<Feature["uploads"]> = Object.assign({}, ...features.map((one) => one.uploads));

  async function handle(request: IncomingMessage, response: ServerResponse) {
    if (!allowOrigin(request, response)) return response.writeHead(403).end();
    if (request.method === "OPTIONS") return response.writeHead(204).end();
    const url = new URL(request.url ?? "/", "http://localhost");
    const [, resource] = url.pathname.match(/^\/(.+)\/content$/) ?? [];
    const [, shelf = "", name = ""] = url.pathname.match(/^\/([\w-]+)\/(\w+)$/) ?? [];
    const [, command] = url.pathname.match(/^\/control\/(\w+)$/) ?? [];
    if (resource) return exchangeFile(resource, url.searchParams, request, response);
    const find = request.method === "GET" && Object.hasOwn(publicFiles, shelf) ? publicFiles[shelf] : undefined;
    if (find) return givePublicFile(shelf, find(name, { server }), request, response);
    if (command && request.method === "POST") return obey(command, request, response);
    calls(request, response);
  }

  async function givePublicFile(
    shelf: string,
    file: StoredFile | undefined,
    request: IncomingMessage,
    response: ServerResponse,
  ) {
    if (await isEndedBy(server.faults.take(shelf), request, response)) return;
    server.note(shelf, "", { address: request.url });
    send(file, response);
  }

  async function exchangeFile(
    resource: string,
    query: URLSearchParams,
    request: IncomingMessage,
    response: ServerResponse,
  ) {
    const fault = server.faults.take(resource);
    if (await isEndedBy(fault, request, response)) return;

    let caller: Caller;
    try {
      caller = { server, account: signedIn(server, request.headers.authorization) };
    } catch {
      return response.writeHead(401).end();
    }
    server.note(resource, caller.account.id, Object.fromEntries(query));
    if (request.method === "POST") {
      const status = uploads[resource]?.(await buffer(request), query, caller) ?? 404;
      if (fault?.does === "lose_answer") return request.socket.destroy();
      return response.writeHead(status).end();
    }
    const file = downloads[resource]?.(query, caller);
    send(file, response);
  }

  async function obey(command: string, request: IncomingMessage, response: ServerResponse) {
    const run =
      Object.hasOwn(control, command) && (control[command as keyof Control] as (...given: unknown[]) => unknown);
    if (!run) return response.writeHead(404).end();
    try {
      const result = run(...(JSON.parse((await buffer(request)).toString() || "[]") as unknown[]));
      response.writeHead(200, { "Content-Type": "application/json" }).end(JSON.stringify(result ?? null));
    } catch (failure) {
      response.writeHead(400).end(String(failure));
    }
  }

  return (request: IncomingMessage, response: ServerResponse) => {
    handle(request, response).catch((failure: unknown) => {
      // Logged without its query, which may contain a token.
      console.error(`${request.url?.split("?")[0]} failed`, failure);
      response.destroy();
    });
  };
}

/** Carries out a planned fault; true when the device gets no other answer. */
async function isEndedBy(fault: Fault | undefined, request: IncomingMessage, response: ServerResponse) {
  if (fault?.does === "delay") await sleep(fault.ms, undefined, { ref: false });
  if (fault?.does === "drop") request.socket.destroy();
  if (fault?.does === "refuse") response.writeHead(503).end();
  return fault?.does === "drop" || fault?.does === "refuse";
}

function send(file: StoredFile | undefined, response: ServerResponse): void {
  if (!file) return void response.writeHead(404).end();
  response.writeHead(200, { "Content-Type": file.mimeType, "Content-Length": file.content.length }).end(file.content);
}

/**
 * Pages of this machine may talk to the server; whatever else a developer has open in the browser may not. An Android
 * emulator calls the machine 10.0.2.2.
 */
export function isLocal(origin: string | undefined): boolean {
  return !origin || /^https?:\/\/(localhost|127\.0\.0\.1|10\.0\.2\.2|\[::1\])(:\d+)?$/.test(origin);
}

function allowOrigin({ headers }: IncomingMessage, response: ServerResponse): boolean {
  if (!isLocal(headers.origin)) return false;
  if (headers.origin) {
    response.setHeader("Access-Control-Allow-Origin", headers.origin);
    response.setHeader("Access-Control-Allow-Headers", headers["access-control-request-headers"] ?? "*");
    response.setHeader("Access-Control-Max-Age", "7200");
  }
  return true;
}

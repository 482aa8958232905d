/*
 * Turns the features' handlers into one Node request listener that answers `CompanionService` over
 * the Connect protocol. A call passes from the listener to `answer`, which settles its outcome,
 * then to `withFaults`, which disturbs it if trouble was ordered, and then to `handle`, which
 * finds the handler and signs the caller in where needed. Answers to requests with an idempotency
 * key are remembered across calls, so a repeat does no second work. The caller's socket travels
 * along in the context values, since some faults cut the connection instead of answering.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { Socket } from "node:net";
import { setTimeout as sleep } from "node:timers/promises";
import { toJson, type DescMethodUnary, type MessageShape } from "@bufbuild/protobuf";
import { Code, ConnectError, createContextKey, createContextValues, type HandlerContext } from "@connectrpc/connect";
import { codeFromString } from "@connectrpc/connect/protocol-connect";
import { connectNodeAdapter } from "@connectrpc/connect-node";
import { CompanionService } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Companion } from "./companion";
import { refusal, type Anyone, type Caller, type Feature } from "./feature";

type AnyCall<Who> = (request: unknown, who: Who) => unknown;
type Request = MessageShape<DescMethodUnary["input"]>;
/**
 * The empty socket is only the key's default; the adapter puts the real connection in for each
 * request.
 */
const connectionKey = createContextKey(new Socket());

/** Answers the calls of `CompanionService`. */
export function createCallHandler(server: Companion, features: Feature[]) {
  // Handlers are found by `localName`. If two features offer the same name, the later one in the
  // list wins.
  const openCalls = Object.assign({}, ...features.map((feature) => feature.openCalls)) as Record<
    string,
    AnyCall<Anyone>
  >;
  const calls = Object.assign({}, ...features.map((feature) => feature.calls)) as Record<string, AnyCall<Caller>>;

  const answers = createAnswers();

  function handle(method: DescMethodUnary, request: Request, header: Headers) {
    const key = header.get("Idempotency-Key");
    // The user id and method are part of the key, so the same header value from another account or
    // on another method counts as a new request. Without the header the work runs every time.
    const once = (userId: string, work: () => unknown) =>
      key ? answers(`${userId} ${method.name} ${key}`, work) : work();
    // Open calls come before the token is read, so signing in works with an expired session.
    const open = openCalls[method.localName];
    if (open) {
      server.note(method.name, "", toJson(method.input, request));
      return once("", () => open(request, { server }));
    }
    const account = signedIn(server, header.get("Authorization"));
    server.note(method.name, account.id, toJson(method.input, request));
    const call = calls[method.localName];
    if (!call) {
      console.error(`The local server has no ${method.name} yet`);
      throw new ConnectError(`${method.name} is not built`, Code.Unimplemented);
    }
    return once(account.id, () => call(request, { server, account }));
  }

  async function withFaults(method: DescMethodUnary, request: Request, header: Headers, connection: Socket) {
    // Faults are ordered by `method.name`, as in "CreateBeing", while handlers are looked up by
    // `localName`.
    const fault = server.faults.take(method.name);
    if (fault?.does === "delay") await sleep(fault.ms, undefined, { ref: false });
    if (fault?.does === "refuse") {
      throw refusal(fault.reason ?? "", codeFromString(fault.code ?? "") ?? Code.Unavailable);
    }
    // "drop" cuts the line before any work is done, "lose_answer" only after it. The device sees a
    // broken connection both times, but in the second case the change is stored.
    if (fault?.does === "drop") return connection.destroy();
    // Both runs carry the same headers, so with an idempotency key the second gets the first one's
    // answer.
    if (fault?.does === "repeat") await handle(method, request, header);
    const result = await handle(method, request, header);
    if (fault?.does === "lose_answer") connection.destroy();
    return result;
  }

  async function answer(method: DescMethodUnary, request: Request, { values, requestHeader }: HandlerContext) {
    const connection = values.get(connectionKey);
    // `allSettled` holds a failure back too, so that the check for a dead connection comes first
    // in either case.
    const [outcome] = await Promise.allSettled([withFaults(method, request, requestHeader, connection)]);
    // The device has hung up. Writing the answer would log an error, so this call never returns.
    if (connection.destroyed) return new Promise<never>(() => {});
    if (outcome.status === "fulfilled") return outcome.value;
    if (!(outcome.reason instanceof ConnectError)) console.error(`${method.name} failed`, outcome.reason);
    throw outcome.reason;
  }

  const listener = connectNodeAdapter({
    grpc: false,
    grpcWeb: false,
    contextValues: ({ socket }) => createContextValues().set(connectionKey, socket as Socket),
    routes(router) {
      const methods = CompanionService.methods as DescMethodUnary[];
      router.service(
        CompanionService,
        Object.fromEntries(
          methods.map((method) => [
            method.localName,
            (request: Request, context: HandlerContext) => answer(method, request, context),
          ]),
        ),
      );
    },
  });
  return (request: IncomingMessage, response: ServerResponse) => {
    // Devices keep their own deadlines. A timer here would outlive the calls that are never answered.
    delete request.headers["connect-timeout-ms"];
    listener(request, response);
  };
}

const KEPT_ANSWERS = 1_000;

/**
 * A repeated request gets the first one's answer, even while the first one is still running. A failed request has done
 * nothing and may be tried again.
 */
function createAnswers() {
  const answers = new Map<string, Promise<unknown>>();
  return (key: string, work: () => unknown): Promise<unknown> => {
    const known = answers.get(key);
    if (known) return known;
    // The async wrapper turns a synchronous throw into a rejection, so both kinds of failure clear
    // the key below.
    const answer = (async () => work())();
    answers.set(key, answer);
    answer.catch(() => answers.delete(key));
    // A Map keeps insertion order, so its first key is the oldest. The 1,001st answer pushes out
    // the first, however recently that one was asked for.
    const [oldest = ""] = answers.keys();
    if (answers.size > KEPT_ANSWERS) answers.delete(oldest);
    return answer;
  };
}

/** The account of a bearer token, or a failure that makes the app sign in again. */
export function signedIn(server: Companion, authorization: string | null | undefined) {
  const session = server.sessions.find(authorization?.replace(/^Bearer /, "") ?? "");
  if (!session || session.ended) throw refusal("auth.sessionExpired", Code.Unauthenticated);
  return session.account;
}

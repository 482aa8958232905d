import type { DescMessage, MessageInitShape } from "@bufbuild/protobuf";
import { Code, ConnectError, type ServiceImpl } from "@connectrpc/connect";
import { UserErrorDetailSchema, type CompanionService } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account, StoredFile } from "./account";
import type { Companion, Content } from "./companion";

type Service = ServiceImpl<typeof CompanionService>;

export interface Anyone {
  server: Companion;
}

export interface Caller extends Anyone {
  account: Account;
}

type Calls<Who> = {
  [Name in keyof Service]?: (request: Parameters<Service[Name]>[0], who: Who) => ReturnType<Service[Name]>;
};

/** One part of what the server does. A new one is a file in `features/` and a line in its `index.ts`. */
export interface Feature {
  /** Calls that need no sign-in. */
  openCalls?: Calls<Anyone>;
  calls?: Calls<Caller>;
  /** Messages from the device, by type. `answer` reaches only the device that asked. */
  messages?: Record<string, (content: Content, caller: Caller, answer: (content: Content) => void) => void>;
  /** What a device learns as soon as it has connected: fields of `sync_ready`. */
  greeting?: (caller: Caller) => Record<string, unknown>;
  /** GET /<resource>/content. Undefined stands for 404: there is no such file, or it isn't the caller's. */
  downloads?: Record<string, (query: URLSearchParams, caller: Caller) => StoredFile | undefined>;
  /** GET /<resource>/<name>, for everyone. */
  publicFiles?: Record<string, (name: string, who: Anyone) => StoredFile | undefined>;
  /** POST /<resource>/content; gives the HTTP status. */
  uploads?: Record<string, (content: Uint8Array, query: URLSearchParams, caller: Caller) => number>;
}

/** A message of the schema as plain values. */
export type Fields<Schema extends DescMessage> = Omit<MessageInitShape<Schema>, "$typeName" | "$unknown">;

/** A failure that the app can explain: it has a text for each reason. */
export function refusal(
  reason: string,
  code: Code = Code.InvalidArgument,
  detail: Fields<typeof UserErrorDetailSchema> = {},
): ConnectError {
  return new ConnectError(reason, code, undefined, [{ desc: UserErrorDetailSchema, value: { ...detail, reason } }]);
}

/** A feature's own data, kept with the account or the server that it belongs to. */
export function keptWith<Owner extends object, Data>(create: (owner: Owner) => Data): (owner: Owner) => Data {
  const kept = new WeakMap<Owner, Data>();
  return (owner) => {
    if (!kept.has(owner)) kept.set(owner, create(owner));
    return kept.get(owner)!;
  };
}

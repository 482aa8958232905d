import { getTableColumns } from "drizzle-orm";
import { WebSocket } from "ws";

import { getCompanionClient } from "@/core/rpc/client";
import { startNewSession } from "@/core/session/guard";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { companionDBSchema, users } from "@/data/database/schema";
import { env } from "@/platform/env";
import { killAtStatement } from "@/platform/sql.node";
import { startServer, type TestServer } from "@/../server";
import type { Collection, Records } from "@/../server/records";

import {
  applyCompanionRealtimeChanges,
  ensureCompanionRevision,
  resetCompanionLocalDatabase,
  syncCompanion,
  syncCompanionIfServerAhead,
} from "./pullSync";

const STEPS = Number(process.env.OSTREL_SYNC_STEPS ?? 1_500);
const seed = Number(process.env.OSTREL_SYNC_SEED ?? Date.now() % 1_000_000);

/** Numbers from 0 to 1, always the same for a seed. */
function randomFrom(state: number): () => number {
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
const random = randomFrom(seed);
const below = (limit: number) => Math.floor(random() * limit);
const oneOf = <Value>(values: readonly Value[]) => values[below(values.length)]!;

interface Person {
  userId: string;
  email: string;
  password: string;
}

/** A person's sign-in on this device, with the changes that the server has pushed to it. */
interface SignIn extends Person {
  accessToken: string;
  pushes: JsonRecord[];
  /** Waits until the push of this revision has come. */
  pushed(revision: number): Promise<void>;
  hangUp(): void;
}

let server: TestServer;
let people: Person[];

beforeAll(async () => {
  for (const level of ["info", "error", "warn"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  env.apiBaseUrl = server.url;
  people = [server.control.createAccount(), server.control.createAccount()];
});
afterAll(() => server.close());

async function signIn(person: Person): Promise<SignIn> {
  startNewSession();
  const { email: identifier, password } = person;
  const { accessToken } = await getCompanionClient().login({ identifier, password, deviceLabel: "native" });
  const pushes: JsonRecord[] = [];
  const socket = new WebSocket(server.wsUrl);
  const arrival = () => new Promise((resolve) => socket.once("message", resolve));
  await new Promise((resolve) => socket.once("open", resolve));
  socket.on("message", (data) => {
    const { content } = JSON.parse(String(data)) as { content: JsonRecord };
    if (content.type === "sync_changes") pushes.push(content);
  });
  socket.send(JSON.stringify({ type: "protocol", content: { type: "hello", access_token: accessToken } }));
  await arrival();
  const pushed = async (revision: number) => {
    while (!pushes.some((push) => push.revision === revision)) await arrival();
  };
  return { ...person, accessToken, pushes, pushed, hangUp: () => socket.terminate() };
}

/** Empties the device for another user and fills it, again and again until it works, as a person would. */
async function fillDevice({ userId, accessToken }: SignIn): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      const [stored] = await companionDatabase.db.select({ id: users.id }).from(users);
      if (stored && stored.id !== userId) await resetCompanionLocalDatabase();
      return await syncCompanion(accessToken);
    } catch (error) {
      if (attempt > 10) throw error;
      await companionDatabase.close();
    }
  }
}

/** One change of the account on the server, as another device or a being would make it. */
async function changeOnServer({ userId, pushed }: SignIn): Promise<void> {
  const { records, newId, write } = server.control;
  const known = records(userId, "beings").map(({ id }) => id);
  const being_id = oneOf(known);
  const now = below(1_000_000);
  const id = (collection: Collection) =>
    random() < 0.5 ? newId() : (oneOf(records(userId, collection))?.id ?? newId());
  const text = `👩‍🚀 "${now}"`;
  const puts: { [Name in Collection]?: Records[Name][] } = {};
  const removes: { [Name in Collection]?: string[] } = {};
  const dice = random();
  if (dice < 0.08) removes.beings = known.length > 2 ? [being_id] : [];
  else if (dice < 0.2) {
    const name = text;
    const being = { phone_friend_status: "friend", source_type: "", status: "active", created_at: now } as const;
    puts.beings = [{ ...being, id: id("beings"), name, updated_at: now, is_current: random() < 0.5 }];
  } else if (dice < 0.3)
    removes.messages = records(userId, "messages")
      .slice(0, 3)
      .map((message) => message.id);
  else if (dice < 0.4)
    puts.ui_skins = [
      { id: id("ui_skins"), name: text, project_json: "{}", revision: "1", valid: true, updated_at: now },
    ];
  else if (dice < 0.6) {
    const phone = { being_id, kind: "image_message", version: 1, role: "assistant", text, created_at: now } as const;
    const payload_json = random() < 0.1 ? "{damaged" : JSON.stringify({ withdrawn: random() < 0.5 });
    puts.phone_mode_messages = [{ ...phone, id: newId(), payload_json }];
  } else {
    const chat_id = newId();
    puts.chats = [{ id: chat_id, being_id, title: text, memory_level: "off", created_at: now, updated_at: now }];
    puts.messages = [0, 1, 2].map(() => ({ id: newId(), being_id, chat_id, role: "user", text, created_at: now }));
  }
  const before = server.control.revision(userId);
  const revision = write(userId, puts, removes);
  if (revision > before) await pushed(revision);
}

/** What the app asks of sync at any moment; each may fail here, as it does on a bad network. */
function anySync({ userId, accessToken, pushes }: SignIn): Promise<unknown> {
  const latest = server.control.revision(userId);
  const dice = random();
  if (dice < 0.15) return syncCompanion(accessToken);
  if (dice < 0.3) return syncCompanionIfServerAhead(accessToken, latest);
  if (dice < 0.45) return ensureCompanionRevision(accessToken, BigInt(below(latest + 1)));
  // Mostly in order, sometimes late, twice or never.
  const push = dice < 0.9 ? pushes.shift() : oneOf(pushes);
  return push && dice < 0.95 ? applyCompanionRealtimeChanges(accessToken, push) : Promise.resolve();
}

async function expectMirror({ userId, accessToken }: SignIn): Promise<void> {
  server.control.clearFaults();
  await syncCompanionIfServerAhead(accessToken, server.control.revision(userId));
  const collections: Collection[] = [
    "users",
    "beings",
    "chats",
    "messages",
    "phone_mode_messages",
    "phone_stickers",
    "being_stickers",
    "ui_skins",
    "ui_skin_selection",
  ];
  for (const collection of collections) {
    const table = companionDBSchema.tables[collection];
    const columns = Object.entries(getTableColumns(table));
    const expected = (server.control.records(userId, collection) as unknown as JsonRecord[]).map((record) =>
      Object.fromEntries(columns.map(([field, { name, default: empty }]) => [field, record[name] ?? empty ?? null])),
    );
    const byId = (a: JsonRecord, b: JsonRecord) => (String(a.id) < String(b.id) ? -1 : 1);
    const stored: JsonRecord[] = await companionDatabase.db.select().from(table);
    expect([collection, stored.sort(byId)]).toEqual([collection, expected.sort(byId)]);
  }
}

/** A step in the life of a signed-in device. */
async function live(device: SignIn): Promise<void> {
  const dice = random();
  if (dice < 0.45) return changeOnServer(device);
  if (dice < 0.9) return void (await anySync(device).catch(() => undefined));
  if (dice < 0.95) {
    server.control.fault({ at: "PullSync", does: oneOf(["drop", "refuse", "lose_answer", "repeat"] as const) });
    return server.control.limitPulls(device.userId, oneOf([1, 3, Infinity]));
  }
  killAtStatement(1 + below(30));
  await anySync(device).catch(() => undefined);
  killAtStatement(Infinity);
  await companionDatabase.close();
}

test(`the device ends up with what the server has, whatever happens (OSTREL_SYNC_SEED=${seed})`, async () => {
  let device = await signIn(people[0]!);
  await fillDevice(device);
  for (let step = 0; step < STEPS; step++) {
    await live(device);
    if (random() > 0.03 && step < STEPS - 1) continue;

    await expectMirror(device);

    // What the last session still waits for, or only now begins, must not reach the next one's data.
    const last = device;
    const late = [anySync(last), anySync(last)].map((sync) => sync.catch(() => undefined));
    device = await signIn(oneOf(people));
    late.push(anySync(last).catch(() => undefined));
    if (random() < 0.3) killAtStatement(1 + below(30));
    const filled = fillDevice(device);
    late.push(anySync(last).catch(() => undefined));
    await filled;
    late.push(anySync(last).catch(() => undefined));
    killAtStatement(Infinity);
    await Promise.all(late);
    await expectMirror(device);
    last.hangUp();
  }
  device.hangUp();
}, 60_000);

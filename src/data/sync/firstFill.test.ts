import { startServer } from "@/../server";
import { getCompanionClient } from "@/core/rpc/client";
import { companionDatabase } from "@/data/database";
import { observedQueriesSettled, observeQuery } from "@/data/database/observe";
import { messages, users } from "@/data/database/schema";
import { env } from "@/platform/env";
import { firstFill } from "./firstFill";
import { syncCompanion } from "./pullSync";
import { getAppliedRevision } from "./revision";

test("the newest messages are there before a long history, and what a broken fill has left goes", async () => {
  jest.spyOn(console, "info").mockImplementation();
  const server = await startServer();
  env.apiBaseUrl = server.url;
  const { userId, email: identifier, password } = server.control.createAccount();
  const being = server.control.addBeing(userId, { name: "Mira" });
  const lines = ["one", "two", "three", "four"].map((text) => ({ role: "user" as const, text }));
  server.control.addChat(userId, being.id, lines);
  const { accessToken } = await getCompanionClient().login({ identifier, password, deviceLabel: "native" });
  const left = [{ id: "1", text: "deleted meanwhile" }];
  await companionDatabase.write((writer) =>
    writer.applyChanges({ users: { updated: [{ id: userId }] }, messages: { updated: left } }),
  );

  firstFill.newest = 2;
  const texts = async () => (await companionDatabase.db.select().from(messages)).map(({ text }) => text).sort();
  let first: Promise<unknown[]> | undefined;
  await syncCompanion(accessToken, () => (first = Promise.all([texts(), getAppliedRevision()])));
  expect(await first).toEqual([["deleted meanwhile", "four", "three"], 0]);
  expect(await texts()).toEqual(["four", "one", "three", "two"]);
  expect(await getAppliedRevision()).toBe(server.control.revision(userId));

  // The same again, from a server that sends the account in steps, the profile with the last one.
  const { records, write, limitPulls } = server.control;
  write(userId, { users: [{ ...records(userId, "users")[0]!, preferred_name: "Ada" }] });
  await companionDatabase.write(async (writer) => {
    await writer.reset();
    await writer.applyChanges({ users: { updated: [{ id: userId }] }, messages: { updated: left } });
  });
  limitPulls(userId, 1);
  const names = new Set<string | undefined>();
  const profile = companionDatabase.db.select().from(users);
  const stop = observeQuery(profile, ([user]) => void names.add(user?.preferredName), { columns: ["preferredName"] });
  await syncCompanion(accessToken);
  expect(await texts()).toEqual(["four", "one", "three", "two"]);
  await observedQueriesSettled();
  stop();
  expect([...names]).toEqual(["", "Ada"]);
  await server.close();
});

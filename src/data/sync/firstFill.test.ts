import { startServer } from "@/../server";
import { getCompanionClient } from "@/core/rpc/client";
import { companionDatabase } from "@/data/database";
import { messages } from "@/data/database/schema";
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
  expect(await first).toEqual([["four", "three"], 0]);
  expect(await texts()).toEqual(["four", "one", "three", "two"]);
  expect(await getAppliedRevision()).toBe(server.control.revision(userId));
  await server.close();
});

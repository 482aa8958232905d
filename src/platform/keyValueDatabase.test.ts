import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { DatabaseSync } from "node:sqlite";
import { createKeyValueDatabase } from "./keyValueDatabase";
import { testDevice } from "./testDevice.node";

beforeAll(() => jest.spyOn(console, "error").mockImplementation());

/** Stores 40 drafts and returns the content of the database file. */
async function storedDrafts(name: string) {
  const storage = createKeyValueDatabase(name);
  for (let id = 0; id < 40; id++) await storage.set(`draft-${id}`, "x".repeat(2_000));
  const path = join(testDevice.folder, name);
  return { path, content: readFileSync(path) };
}

test("a damaged file gives way to a new one, with every draft that can still be read", async () => {
  const { path, content } = await storedDrafts("half");
  writeFileSync(path, content.fill(255, content.length / 2));
  const storage = createKeyValueDatabase("half");
  await Promise.all([storage.set("next", "typed on"), storage.keys()]);
  expect(await storage.get("next")).toBe("typed on");
  expect((await storage.keys()).length).toBeGreaterThan(10);

  writeFileSync(path, "no database at all".repeat(500));
  const empty = createKeyValueDatabase("half");
  await empty.set("next", "typed on");
  expect(await empty.keys()).toEqual(["next"]);
});

test("nothing stays in the file of what was removed", async () => {
  const { path } = await storedDrafts("removed");
  const storage = createKeyValueDatabase("removed");
  for (const key of await storage.keys()) await storage.remove(key);
  expect(readFileSync(path).includes("xxx")).toBe(false);
});

test("a locked file is waited for, and stays what it is", async () => {
  const { path } = await storedDrafts("locked");
  const other = new DatabaseSync(path);
  other.exec("begin exclusive");
  setTimeout(() => other.close(), 500);
  expect(await createKeyValueDatabase("locked").keys()).toHaveLength(40);
  expect(console.error).toHaveBeenCalledTimes(2);
});

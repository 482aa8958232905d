import { resetCompanionLocalDatabase } from "@/data/sync/localReset";
import { files } from "@/platform/files";

test("a change of user deletes exported chats, posters and built skins, though none was opened since the start", async () => {
  for (const level of ["info", "log"] as const) jest.spyOn(console, level).mockImplementation();
  const folders = ["chat-exports", "personality-posters", "skin-builds"].map((name) => files.join(files.cache, name));
  for (const folder of folders) await files.writeText(files.join(folder, "left"), "private");
  await import("./prepare");
  await resetCompanionLocalDatabase();
  expect(await Promise.all(folders.map((folder) => files.list(folder)))).toEqual([[], [], []]);
});

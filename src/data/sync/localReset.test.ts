import { companionDatabase } from "@/data/database";
import { users } from "@/data/database/schema";
import { onLocalDataReset, resetCompanionLocalDatabase } from "./localReset";

test("a full reset that fails in one place still empties the others", async () => {
  for (const level of ["info", "error"] as const) jest.spyOn(console, level).mockImplementation();
  await companionDatabase.write((writer) => writer.applyChanges({ users: { created: [{ id: "1" }] } }));
  const skins = jest.fn();
  onLocalDataReset("drafts", () => Promise.reject(new Error("disk error")));
  onLocalDataReset("skins", skins);
  await expect(resetCompanionLocalDatabase()).rejects.toThrow("disk error");
  expect(skins).toHaveBeenCalledTimes(1);
  expect(await companionDatabase.db.$count(users)).toBe(0);
});

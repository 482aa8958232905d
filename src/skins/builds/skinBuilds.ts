import { files } from "@/platform/files";

const root = files.join(files.cache, "skin-builds");
const folderOf = (userId: string) => files.join(root, encodeURIComponent(userId));
const nameOf = (skinId: string) => `${encodeURIComponent(skinId)}.json`;

/** The last good build of each skin, so that a start needs no compiler. */
export const skinCompiledStorage = {
  async read(userId: string, skinId: string): Promise<string | undefined> {
    const uri = files.join(folderOf(userId), nameOf(skinId));
    return (await files.info(uri)) ? files.readText(uri) : undefined;
  },
  async write(userId: string, skinId: string, text: string): Promise<void> {
    const uri = files.join(folderOf(userId), nameOf(skinId));
    const partial = uri.replace(/json$/, "part");
    try {
      await files.writeText(partial, text);
      await files.move(partial, uri);
    } finally {
      await files.delete(partial);
    }
  },
  async prune(userId: string, skinIds: string[]): Promise<void> {
    const folder = folderOf(userId);
    const kept = new Set(skinIds.map(nameOf));
    for (const name of await files.list(folder)) if (!kept.has(name)) await files.delete(files.join(folder, name));
  },
  reset: (): Promise<void> => files.delete(`${root}/`),
};

import { files } from "@/platform/files";
import { shareFile } from "@/platform/sharing";

const folder = files.join(files.cache, "personality-posters");

/** Posters contain personal data: deletes them, so that the next user of the device doesn't find them. */
export const deletePosters = () => files.delete(`${folder}/`);

/** Writes a picture to the cache, which the system may clear, and returns its file address. */
export async function savePosterImage(bytes: Uint8Array, fileName: string): Promise<string> {
  const uri = files.join(folder, fileName);
  await files.writeBytes(uri, bytes);
  return uri;
}

/** Resolves to false when the device can't share files. */
export const sharePosterImage = (uri: string, dialogTitle: string): Promise<boolean> =>
  shareFile(uri, { mimeType: "image/png", title: dialogTitle });

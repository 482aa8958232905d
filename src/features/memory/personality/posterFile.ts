import { files } from "@/platform/files";
import { shareFile } from "@/platform/sharing";

const folder = files.join(files.cache, "personality-posters");

/** They tell of their account: none may wait for the next one. */
export const deletePosters = () => files.delete(`${folder}/`);

/** Writes a picture to where the system may clear it away; gives its address. */
export async function savePosterImage(bytes: Uint8Array, fileName: string): Promise<string> {
  const uri = files.join(folder, fileName);
  await files.writeBytes(uri, bytes);
  return uri;
}

/** Resolves to false when the device can't share files. */
export const sharePosterImage = (uri: string, dialogTitle: string): Promise<boolean> =>
  shareFile(uri, { mimeType: "image/png", title: dialogTitle });

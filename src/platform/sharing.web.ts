import { files } from "./files";

/** Saves the file as a download, since few browsers can share files. */
export async function shareFile(uri: string, { title }: { mimeType: string; title: string }): Promise<boolean> {
  const link = document.createElement("a");
  link.href = await files.displayUri(uri);
  link.download = title;
  link.click();
  return true;
}

export const tellsWhenShared = true;

import { files } from "./files";

/** Few browsers share files, but all of them save one. */
export async function shareFile(uri: string, { title }: { mimeType: string; title: string }): Promise<boolean> {
  const link = document.createElement("a");
  link.href = await files.displayUri(uri);
  link.download = title;
  link.click();
  return true;
}

export const tellsWhenShared = true;

import { files } from "@/platform/files";

const running = new Set<Promise<unknown>>();

/** Downloads a piece of the account's content into a file and gives the answer's status. */
export async function downloadContent(
  address: string,
  { accessToken, to, signal }: { accessToken: string; to: string; signal: AbortSignal },
): Promise<number> {
  const headers = { Authorization: `Bearer ${accessToken.trim()}` };
  const download = files.download(address, to, { headers, signal });
  running.add(download);
  return (await download.finally(() => running.delete(download))).status;
}

/**
 * Resolves once no download is running. Downloads in advance wait for this, so that they don't slow down what the user
 * is looking at.
 */
export async function whenLineIsFree(): Promise<void> {
  while (running.size > 0) await Promise.allSettled(running);
}
